namespace Quorvanta.Core.Configuration;

/// <summary>What the message dialog shows. Without a second text it has one button.</summary>
public sealed record MessageModel(string Title, string Message, string BtnText, string SecondBtnText = "");
