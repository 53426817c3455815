/*
 * Exercises language switching and the number and price formatting that depends on it. Each test
 * starts an empty headless game, switches through LanguageHandler by name or by index, and then
 * reads labels, preferences or formatted strings. The current language is static state, so the
 * switch has to finish before anything is formatted. Labels expose two texts: Value holds the
 * string as composed, and ShownText the one with the language's own digits.
 */
using Quorvanta.Headless;
using static Quorvanta.Core.Localization.LocalizationUtils;

namespace Quorvanta.Game.Tests.Localization;

public sealed class LanguageTests
{
    [Fact]
    public void A_switch_turns_the_stage_and_rewrites_labels_also_hidden_ones()
    {
        using var game = HeadlessGame.StartEmpty();
        game.Await(LanguageHandler.SetLanguage("Persian"));
        // The second Localize replaces the first binding, so the label reads as the level text and
        // not as OK.
        Text level = AddText(game).Localize("COMMON/BUTTON/OK").Localize(LocalizeStringKey.Common.StartLevelButton, 12);
        // A label bound to a function calls it again on each switch, which is how the separator
        // and currency name change along with the language.
        Text price = AddText(game).Localize(() => FormatPriceWithCurrency(16_500, "IRT"));
        Text destroyed = AddText(game).Localize("COMMON/BUTTON/OK");
        Assert.Equal(("مرحله 12", "16،500 تومان", true), (level.Value, price.Value, game.App.Stage.IsRightToLeft));

        price.Object.SetActive(false);
        destroyed.Object.Destroy();
        game.Await(LanguageHandler.SetLanguage("Turkish"));

        Assert.Equal(("Seviye 12", "16.500 Tümen", false), (level.Value, price.Value, game.App.Stage.IsRightToLeft));
        // A destroyed label is no longer rewritten and keeps its Persian text, whereas the
        // inactive price label above did follow the switch.
        Assert.Equal("باشه", destroyed.Value);
        Assert.Equal(("Turkish", "_Turkish"), (Prefs.Language, LanguageHandler.GetCurrentLanguageNameForSaving()));
        Assert.Equal("tr", Analytics.UserProperties["app_language"]);
    }

    [Fact]
    public void A_switch_during_a_switch_is_dropped_and_a_failed_one_blocks_no_later_one()
    {
        using var game = HeadlessGame.StartEmpty();
        LanguageHandler.OnChangeLanguage += Interfere;
        // The handler's exception ends up in the returned task instead of being thrown here.
        // English stays current because it was set before the event, and the nested Turkish
        // request was dropped.
        Assert.True(LanguageHandler.SetLanguage("English").IsFaulted);
        Assert.Equal("English", LanguageHandler.CurrentLanguage);

        // Unsubscribing comes first, since Interfere would make the next switch fail too. Arabic
        // then succeeds only if the failed switch released its guard.
        LanguageHandler.OnChangeLanguage -= Interfere;
        game.Await(LanguageHandler.SetLanguage("Arabic"));
        Assert.Equal("Arabic", LanguageHandler.CurrentLanguage);

        static void Interfere()
        {
            LanguageHandler.SetLanguage("Turkish").Forget();
            throw new InvalidOperationException();
        }
    }

    [Fact]
    public void An_unknown_language_keeps_the_texts_and_an_unknown_key_shows_itself()
    {
        using var game = HeadlessGame.StartEmpty();
        game.Await(LanguageHandler.SetLanguage("Arabic"));
        game.Await(LanguageHandler.SetLanguage("Kurdish"));

        Assert.True(LanguageHandler.IsCurrentLanguageRtl);
        Assert.Equal("unknown", LanguageHandler.GetAnalyticsLanguageCode());
        Assert.Equal("إلغاء", GetLocalizedString(LocalizeStringKey.Common.Cancel));
        // An unknown key comes back without its table, so a missing text stays recognisable on
        // screen.
        Assert.Equal("NO/SUCH", GetLocalizedString(new LocalizeKey("../COMMON", "NO/SUCH")));
    }

    [Fact]
    public void An_index_counts_only_the_languages_on_offer()
    {
        using var game = HeadlessGame.StartEmpty();
        RemoteConfigController.Instance.EnsureInitialized();
        game.Await(LanguageHandler.SetLanguage("Persian"));
        RemoteConfigController.Instance.HomeConfig!.Languages.LanguageList.Single(entry => entry.Language == "English").IsEnable = false;
        Prefs.CustomRemoteConfigVersion = 7;

        // The count is the first index past the end. The refused switch must leave both the
        // language and the stored version 7 as they were.
        Assert.True(LanguageHandler.SetLanguage(LanguageHandler.SupportedLanguages.Count).IsFaulted);
        Assert.Equal(("Persian", 7), (LanguageHandler.CurrentLanguage, Prefs.CustomRemoteConfigVersion));

        Assert.True(LanguageHandler.SetLanguage(1).IsCompletedSuccessfully);
        Assert.Equal(("Arabic", 0), (LanguageHandler.CurrentLanguage, Prefs.CustomRemoteConfigVersion));
        // Index 1 selected Arabic, yet this method answers 2 for it, so the two numbers are not
        // interchangeable. Only a successful switch resets the version to 0.
        Assert.Equal(2, LanguageHandler.GetIndexByCurrentLanguage());
        Assert.Equal(-1, LanguageHandler.GetIndexOfAvailableNamesByLanguage("English"));
        Assert.Contains("English", LanguageHandler.GetLanguages());
    }

    [Theory]
    [InlineData("English", 1_234_567, "1,234,567")]
    [InlineData("Turkish", 123_456_789, "123.456.789")]
    [InlineData("Persian", 1_234_567, "۱،۲۳۴،۵۶۷")]
    [InlineData("Arabic", 123_456_789, "١٢٣،٤٥٦،٧٨٩")]
    public void Grouped_numbers_read_right_and_keep_every_digit(string language, int number, string shown)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Await(LanguageHandler.SetLanguage(language));

        Assert.Equal(shown, AddText(game).Localize(LocalizeStringKey.Common.CoinDisplay, number).ShownText);
        Assert.Equal("+" + shown, AddText(game).Localize(() => FormatGain(number)).ShownText);
        Assert.Equal(AddDividerToNumber(number), AddDividerToNumber($"{number}"));
    }

    /// <summary>
    /// 1999 is 1.999 thousand: truncating gives 1K, where rounding to one decimal would give 2K.
    /// Input that is not a number, such as 12a, returns unchanged, with even its digits left alone.
    /// </summary>
    [Theory]
    [InlineData("English", "999", false, "999")]
    [InlineData("English", "1500", false, "1.5K")]
    [InlineData("English", "1999", true, "1K")]
    [InlineData("English", "2500000000", false, "2.5B")]
    [InlineData("Turkish", "18200", false, "18,2K")]
    [InlineData("Persian", "1500", false, "۱.۵K")]
    [InlineData("Arabic", "1500", false, "۱٫۵K")]
    [InlineData("Persian", "12a", false, "12a")]
    public void Large_numbers_get_a_unit(string language, string input, bool truncate, string expected)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Await(LanguageHandler.SetLanguage(language));

        Assert.Equal(expected, AddNumberUnit(input, truncate, "0.#", "0.##", "0.###"));
    }

    /// <summary>
    /// The currency decides the layout: the dollar sign follows the amount, the euro sign precedes
    /// it with two decimals, and a currency without a format, here GBP, gives an empty text.
    /// </summary>
    [Theory]
    [InlineData("English", 1.99, "USD", "1.99 $")]
    [InlineData("English", 1234.5, "EUR", "€1,234.50")]
    [InlineData("English", 5, "GBP", "")]
    [InlineData("Turkish", 1234.5, "EUR", "€1.234,50")]
    [InlineData("Persian", 1.99, "USD", "۱.۹۹ $")]
    [InlineData("Persian", 16_500, "IRT", "۱۶،۵۰۰ تومان")]
    [InlineData("Persian", 1_234_567.25, "IRT", "۱،۲۳۴،۵۶۷.۲۵ تومان")]
    public void Prices_read_right(string language, double price, string currency, string shown)
    {
        using var game = HeadlessGame.StartEmpty();
        game.Await(LanguageHandler.SetLanguage(language));
        Text label = AddText(game);

        SetPriceText(label, FormatPriceWithCurrency(price, currency), currency, isPaid: true);

        Assert.Equal(shown, label.ShownText);
    }

    private static Text AddText(HeadlessGame game) => game.App.Stage.Root.AddChild("Label").Add<Text>();
}
