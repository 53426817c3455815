/*
 * Lays out a page of sample widgets in different looks and states under the given stage object and
 * returns it. KitTests builds it once, then changes the language and looks for text that
 * overflows. The object names serve as search paths there, so "Play" and "On" can't be renamed
 * alone. Places are fixed numbers relative to an anchor, so a widget that grows may need its
 * neighbours moved.
 */
namespace Quorvanta.Game.Tests.Look;

/// <summary>Every widget of the kit on one page.</summary>
internal static class Gallery
{
    public static SceneObject Build(SceneObject stage)
    {
        SceneObject page = stage.AddChild("Gallery").Stretch();
        page.AddCard("Sheet", 1060, 1000).At(Anchor.Top, 0, 520);

        ButtonLook[] looks =
            [ButtonLook.Primary, ButtonLook.Season, ButtonLook.Positive, ButtonLook.Danger, ButtonLook.Lapis, ButtonLook.Quiet];
        // Three columns stand 326 apart around the middle, with rows 124 apart. Index 4 gives
        // column 4 % 3 - 1 = 0 and row 4 / 3 = 1, so it lands at x 0, y 224.
        foreach ((int i, ButtonLook look) in looks.Index())
            page.AddButton(look.ToString(), "COMMON/GAME/NAME", look).Sized(304, 96).At(Anchor.Top, (i % 3 - 1) * 326, 100 + i / 3 * 124);
        page.AddButton("Play", "COMMON/GAME/NAME", ButtonLook.Primary, Icons.Next).At(Anchor.Top, -168, 366);
        page.AddButton("Disabled", "COMMON/GAME/NAME", ButtonLook.Primary).Sized(304, 96).At(Anchor.Top, 326, 366).Button.Interactable =
            false;

        SceneObject icons = page.AddRow("Icons", 118).At(Anchor.Top, 0, 530);
        icons.AddIconButton("Back", Icons.Back, size: 118);
        // No icon is given here, so the face carries a number in its label instead.
        icons.AddIconButton("Number", null, ButtonLook.Season, 118).Label.Value = "190";
        // The pill goes on Body, the part that shrinks and sinks under a press, so it moves with
        // the face. The badge and the ring below are attached in the same way.
        icons.AddIconButton("Hint", Icons.Hint, ButtonLook.Primary, 118).Body.AddPill("Price", "coin").Label.Value = "100";
        icons.AddIconButton("Wheel", Icons.Wheel, ButtonLook.Season, 118).Body.AddBadge("3");
        icons.AddIconButton("Locked", Icons.Lock, ButtonLook.Locked, 118);
        icons.AddIconButton("Help", Icons.Help, ButtonLook.Soft, 118);
        icons.AddMedallion(Icons.Sound);

        Chip coins = page.AddChip("Coins", "coin").Docked(Anchor.TopStart, 60, 670);
        coins.Label.Value = "1250";
        coins.ShowsPlus = coins.IsButton = true;
        page.AddProgressBar("Progress", 300).At(Anchor.Top, -10, 708).Value = 0.6f;
        // KitTests reads the side of this switch's knob to tell the reading direction, so it has
        // to stay on.
        page.AddSwitch("On").At(Anchor.Top, 238, 708).Toggle.IsOn = true;
        page.AddSwitch("Off").At(Anchor.Top, 400, 708);
        page.AddBand("Band", "COMMON/GAME/NAME", 92).At(Anchor.Top, 290, 830);
        // The text mixes plain characters with a sprite tag, which puts a picture inside a line on
        // the page too.
        page.AddInset("Inset", 400, 90).At(Anchor.Top, -280, 945).AddLabel("Prize", null, Tokens.Type.Number).Stretch().Value =
            "+25 <sprite index=0>";
        Chip clock = page.AddChip("Clock").At(Anchor.Top, 290, 950);
        clock.Picture.Show(Icons.Clock, Tokens.Color.TimerCalm);
        clock.Label.Value = "47";
        page.AddWaitingSign().At(Anchor.Top, 30, 945);

        page.AddLogo().At(Anchor.Top, -190, 1240);
        page.AddTray().Sized(200, 220).At(Anchor.Top, 350, 1250);
        page.AddHalo(260).At(Anchor.BottomStart, 130, -110);
        // Shares its anchor and offset with the halo above, so the two have to be moved together.
        FaceButton target = page.AddIconButton("Target", Icons.Hint, ButtonLook.Primary, 148).At(Anchor.BottomStart, 130, -110);
        target.Body.AddRing(Outline.Scalloped);
        SpeechCard card = page.AddSpeechCard("Speech");
        card.Message.Value = "One more word!";
        // The card points at an object that must already exist, so the target button is built
        // before it.
        card.Target = target.Object;
        return page;
    }
}
