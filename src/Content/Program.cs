using System.Reflection;
using System.Text.Json;
using System.Text.RegularExpressions;
using VelkGame;
using VelkGame.Content;
using VelkGame.Engine;

// "CONTENT_FOLDER TARGET_FOLDER" checks the content and writes the tables and texts that the game reads. "times TARGET_FOLDER"
// measures how long the game takes to load the tables.
if (args is ["times", var files])
{
    TableTimes.Print(files);
    return 0;
}

// The build only shows lines in this format, so use it for unhandled exceptions, too.
AppDomain.CurrentDomain.UnhandledException += (_, thrown) =>
    Console.Error.WriteLine($"content : error VG1: {thrown.ExceptionObject.ToString()!.ReplaceLineEndings(" ")}");

string content = args[0];
string target = args[1];

string soundList = File.ReadAllText(Path.Combine(content, "sound/sounds.json"));
ICollection<string> sounds = JsonSerializer.Deserialize<Dictionary<string, object>>(soundList)!.Keys;

var tables = new TableSet();
ActivityTables.Write(tables);
AllianceTables.Write(tables);
ArenaTables.Write(tables);
AttributeTables.Write(tables);
FightRuleTables.Write(tables);
CampaignTables.Write(tables);
CityTables.Write(tables);
CoefficientTables.Write(tables);
CurrencyTables.Write(tables);
GuideTables.Write(tables);
HeroTables.Write(tables);
ItemTables.Write(tables);
LuckyTables.Write(tables);
MissionTables.Write(tables);
PlayerTables.Write(tables);
ShopTables.Write(tables);
SkillTables.Write(tables);
SocialTables.Write(tables);
SoldierTables.Write(tables);
SoundTables.Write(tables, sounds);
SystemTables.Write(tables);
// These steps need the complete item table, so they come last.
CampaignLoot.ReplaceCampaignLinks(tables);
ShopTables.CorrectShopLinks(tables);
LuckyTables.AddDrawLinks(tables);

var texts = new TextSet(Path.Combine(content, "text"), tables.Problems);
foreach (FieldInfo text in typeof(Texts).GetFields())
{
    string key = (string)text.GetRawConstantValue()!;
    if (!texts.HasText(key)) tables.Problems.Add($"Texts.{text.Name}: there is no such text");
}

var art = new ArtLibrary(Path.Combine(content, "art"));
// The game composes these pictures from parts. Any name with such a prefix or suffix is valid.
var composedPicture = new Regex("^(hero|soldier|monster|portrait|draug)-|-cracked$");
bool HasPicture(string name) => art.FindDrawing(name) != null || art.FindAlias(name) != null || composedPicture.IsMatch(name);

// Fights show these messages as pictures. The text of each message is the name of its picture.
string[] fightMessages = ["STRONG!", "WEAK", "IMMUNE!", "ABSORB!", "BLOCK", "CRITCAL", "RETURN", "HERO-MISSING"];
foreach (string message in fightMessages)
{
    foreach (string picture in texts.GetTranslations(message).Where(picture => !HasPicture(picture)))
        tables.Problems.Add($"{message}: there is no picture \"{picture}\"");
}

new ContentCheck(tables, texts.HasText, HasPicture, sounds.Contains).Run();
new FightCheck(tables).Run();
var layouts = new LayoutCheck(texts.HasText, name => Pictures.Get(name) is not TilePicture, sounds.Contains);
layouts.Run(Path.Combine(content, "ui"));

foreach (string message in texts.MissingTranslations) Console.Error.WriteLine($"content : warning VG2: {message}");
foreach (string problem in tables.Problems) Console.Error.WriteLine($"content : error VG1: {problem}");
foreach (string problem in layouts.Problems) Console.Error.WriteLine(problem);
if (tables.Problems.Count + layouts.Problems.Count > 0) return 1;

foreach ((string resource, byte[] bytes) in tables.GetFiles().Concat(texts.GetFiles()))
{
    string path = Path.Combine(target, resource.ToLowerInvariant() + ".assets");
    bool isUnchanged = File.Exists(path) && File.ReadAllBytes(path).AsSpan().SequenceEqual(bytes);
    if (isUnchanged) continue;

    Directory.CreateDirectory(Path.GetDirectoryName(path)!);
    File.WriteAllBytes(path, bytes);
}
return 0;
