namespace Quorvanta.Game.Startup;

internal static class StartupMessages
{
    /// <summary>The retry message is written out here, because the text tables may be what failed to load.</summary>
    public static MessageModel Retry(string language) => language switch
    {
        "Persian" => new("کوروانتا", "بازی آماده نشد. دوباره تلاش کنید.", "تلاش مجدد"),
        "Arabic" => new("Quorvanta", "تعذّر بدء اللعبة. حاول مرة أخرى.", "إعادة المحاولة"),
        "Turkish" => new("Quorvanta", "Oyun başlatılamadı. Lütfen tekrar deneyin.", "Tekrar dene"),
        _ => new("Quorvanta", "The game could not start. Please try again.", "Try again"),
    };
}
