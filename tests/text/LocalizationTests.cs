namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LocalizationTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Reads_keys_and_texts_and_skips_what_is_neither()
    {
        const string file = "plain=one\r\n\"quoted\" = \"two = 2\";;\n=no key\nno text\n\nbreak=up\\ndown\nplain=last wins";
        Assert.Equal(
            [("plain", "one"), ("quoted", "two = 2"), ("break", "up\ndown"), ("plain", "last wins")],
            LanguageFile.Read(file));
    }

    [Theory]
    [InlineData("{1}: {0}", "Ore: 5")]
    [InlineData("{0", "{0")]
    [InlineData("{0} of {2}", "{0} of {2}")]
    public void Values_go_into_a_text_that_has_places_for_them(string text, string expected)
    {
        LocalizationManager.Instance.OnLanguageLoaded("key=" + text);
        Assert.Equal(expected, Localize("key", 5, "Ore"));
    }

    [Theory]
    [InlineData("de-DE", "Abbrechen", "de-DE", "2,5 01.01. 08:00")]
    [InlineData("fr-FR", "Cancel", "en-US", "2.5 01/01 08:00")]
    public void The_players_choice_counts_and_languages_without_texts_are_English(
        string chosen, string text, string language, string figures)
    {
        _app.App.Store.SetInt("UseSystemLanguage", 2);
        _app.App.Store.SetString("Language", chosen);
        LocalizationManager texts = LocalizationManager.Instance;
        texts.Init();
        Assert.Equal(text, texts.GetString("PrefabText2"));
        Assert.Equal(text, Text.Translate("PrefabText2"));
        Assert.Equal("no key", texts.GetString("no key"));
        Assert.Null(texts.GetString(null));
        Assert.Equal(language, texts.CurrentLanguage);
        Assert.Equal(figures, Localize("{0} {1}", 2.5, TimeUtils.GetDate(0, Texts.DayAndTime)));
    }

    [Theory]
    [InlineData("de-DE", "Abbrechen")]
    [InlineData("de-AT", "Abbrechen")]
    [InlineData("tlh", "Cancel")]
    public void A_new_player_reads_the_language_of_his_device(string device, string text)
    {
        using var app = new App(new Device(_app.App.Host, device), _app.App.Clock, new SilentDevice());
        LocalizationManager.Instance.Init();
        Assert.Equal(text, Localize("PrefabText2"));
    }

    private sealed class Device(AppHost host, string language) : AppHost(host.DataFolder, host.ContentFolder)
    {
        public override string SystemLanguage => language;
    }
}
