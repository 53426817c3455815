namespace Quorvanta.Game.Play;

/// <summary>
/// The look and place of the buttons around the wheel. The tutorial's copies are made by the same calls, so they lie exactly on top.
/// </summary>
public static class SideButtons
{
    private const float Inset = 104;
    private const float UpperLine = -744;
    private const float LowerLine = -156;

    extension(SceneObject stage)
    {
        public FaceButton AddExtraWordButton() =>
            Add(stage, "Button-ExtraWord", Icons.ExtraWord, ButtonLook.White).At(Anchor.BottomStart, Inset, UpperLine);

        public FaceButton AddShuffleButton() =>
            Add(stage, "Button-Shuffle", Icons.Shuffle, ButtonLook.White).At(Anchor.BottomStart, Inset, LowerLine);

        public FaceButton AddHintButton() =>
            Add(stage, "Button-Hint", Icons.Hint, ButtonLook.Primary).At(Anchor.BottomEnd, -Inset, LowerLine);

        public FaceButton AddSpecialRewardButton()
        {
            FaceButton button = Add(stage, "Button-SpecialReward", Icons.Video, ButtonLook.Lapis).At(Anchor.BottomEnd, -Inset, UpperLine);
            int reward = RemoteConfigController.Instance.AdsConfig.InGameRvCoin;
            button.Body.AddPill("Reward", "coin").Label.Value = LocalizationUtils.FormatGain(reward);
            return button;
        }
    }

    private static FaceButton Add(SceneObject stage, string name, Icon icon, ButtonLook look) =>
        stage.AddIconButton(name, icon, look, Tokens.Size.PlayButton);
}
