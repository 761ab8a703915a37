/*
 * Checks how language files are parsed, how a key becomes a text in the selected language, and
 * whether the texts suit the controls that show them. Each test has its own HeadlessApp. The
 * LocalizationManager is a singleton that takes its language from the app's store or from the
 * device when Init is called, so a test sets up the store, the device or a text before it looks
 * anything up.
 */
using System.Text.RegularExpressions;

namespace VelkGame.Tests;

[Collection("Game")]
public sealed class LocalizationTests : IDisposable
{
    private readonly HeadlessApp _app = new();

    public void Dispose() => _app.Dispose();

    [Fact]
    public void Lines_without_a_key_are_skipped_when_a_language_file_is_read()
    {
        // Mixes both kinds of line ends, quotes with an equals sign inside and semicolons behind,
        // a line without a key, one without an equals sign, an empty line and an escaped line
        // break. The reader returns a repeated key twice and in order, so whoever stores the pairs
        // one by one ends up with the last text.
        const string file = "plain=one\r\n\"quoted\" = \"two = 2\";;\n=no key\nno text\n\nbreak=up\\ndown\nplain=last wins";
        Assert.Equal(
            [("plain", "one"), ("quoted", "two = 2"), ("break", "up\ndown"), ("plain", "last wins")],
            LanguageFile.Read(file));
    }

    /// <summary>
    /// The arguments are 5 and "Ore", so {0} is 5 and {1} is "Ore". An unclosed brace or an index
    /// without an argument, such as {2}, leaves the whole text as it is, including a valid {0}.
    /// </summary>
    [Theory]
    [InlineData("{1}: {0}", "Ore: 5")]
    [InlineData("{0", "{0")]
    [InlineData("{0} of {2}", "{0} of {2}")]
    public void Placeholders_in_a_text_are_replaced_unless_one_of_them_is_invalid(string text, string expected)
    {
        LocalizationManager.Instance.OnLanguageLoaded("key=" + text);
        Assert.Equal(expected, Localize("key", 5, "Ore"));
    }

    /// <summary>
    /// An unsupported language switches the formats to English along with the words, so a French
    /// player doesn't see English text with French numbers.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "Abbrechen", "de-DE", "2,5 01.01. 08:00")]
    [InlineData("fr-FR", "Cancel", "en-US", "2.5 01/01 08:00")]
    public void Texts_are_in_the_selected_language_or_in_English_if_it_is_not_supported(
        string selected, string text, string language, string formatted)
    {
        SelectLanguage(selected);
        LocalizationManager texts = LocalizationManager.Instance;

        Assert.Equal(text, texts.GetString("PrefabText2"));
        Assert.Equal(text, Text.Translate("PrefabText2"));
        Assert.Equal("no key", texts.GetString("no key"));
        Assert.Null(texts.GetString(null));
        Assert.Equal(language, texts.CurrentLanguage);
        // The format string is no key, so it stands for itself and is then filled in. Second 0 is
        // midnight in UTC, which is 08:00 in the server's time zone, UTC+8.
        Assert.Equal(formatted, Localize("{0} {1}", 2.5, TimeUtils.GetDate(0, Texts.DayAndTime)));
    }

    /// <summary>
    /// The region doesn't have to match: de-AT gets the German texts.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "Abbrechen")]
    [InlineData("de-AT", "Abbrechen")]
    [InlineData("tlh", "Cancel")]
    public void Language_of_the_device_is_used_by_default(string device, string text)
    {
        // Nothing has stored a language here, so Init falls back to the device. The app with the
        // replaced device has to exist before that call.
        using var app = new App(new Device(_app.App.Host, device), _app.App.Clock, new SilentDevice());
        LocalizationManager.Instance.Init();
        Assert.Equal(text, Localize("PrefabText2"));
    }

    [Theory]
    [InlineData("en-US")]
    [InlineData("de-DE")]
    public void Names_of_vip_privileges_fit_on_one_line(string language)
    {
        SelectLanguage(language);
        Text name = VIP.UI_VIPInfoItem.CreateInstance().m_Name;
        name.Text = "–";
        // A single character gives the height of one line, and a text that wraps is higher than
        // that.
        float lineHeight = name.TextHeight;

        const int privileges = 18;
        for (int privilege = 1; privilege <= privileges; privilege++)
        {
            // The list cuts off a second line in its last visible row.
            name.Text = Localize($"VipPrivilege{privilege}");
            Assert.True(name.TextHeight <= lineHeight, name.Text);
        }
    }

    /// <summary>"Cancel it?" above a button "Cancel" would mean the opposite of what the button does.</summary>
    [Theory]
    [InlineData("en-US")]
    [InlineData("de-DE")]
    public void No_question_contains_the_word_on_the_button_that_declines(string language)
    {
        SelectLanguage(language);
        LocalizationManager texts = LocalizationManager.Instance;
        // Matches the button's word and a question mark within one sentence. "Do you want to
        // cancel it?" matches, but "Cancel. Are you sure?" doesn't, because the full stop ends the
        // search.
        var ambiguous = new Regex($@"\b{texts.GetString(Texts.BoxCancel)}\b[^.?!]*\?", RegexOptions.IgnoreCase);
        // Reading a raw constant value throws for a field that isn't constant, so the public
        // fields of Texts have to be constants. One that isn't a string becomes null, and its text
        // is skipped below.
        IEnumerable<string?> keys = typeof(Texts).GetFields().Select(field => field.GetRawConstantValue() as string);
        Assert.DoesNotContain(keys.Select(texts.GetString), text => text != null && ambiguous.IsMatch(text));
    }

    /// <summary>
    /// Init reads the stored settings, so both values must be written before it is called.
    /// </summary>
    private void SelectLanguage(string language)
    {
        _app.App.Store.SetInt("UseSystemLanguage", 2);
        _app.App.Store.SetString("Language", language);
        LocalizationManager.Instance.Init();
    }

    /// <summary>
    /// Keeps the folders of the given host, so the same language files are found and only the
    /// reported language differs.
    /// </summary>
    private sealed class Device(AppHost host, string language) : AppHost(host.DataFolder, host.ContentFolder)
    {
        public override string SystemLanguage => language;
    }
}
