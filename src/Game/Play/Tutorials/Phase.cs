namespace Quorvanta.Game.Play.Tutorials;

/// <summary>The button that a tutorial explains. The name is part of a stored key.</summary>
public enum Phase { None, Hint, TargetHint, ExtraWord, Shop, Shuffle, AskFriends, SpecialReward }
