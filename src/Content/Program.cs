using VelkGame.Content;

// Writes the tables and texts that the game reads: <folder with the sources> <folder for the files>
string content = args[0];
string target = args[1];

var tables = new TableSet();
ActivityTables.Write(tables);
AllianceTables.Write(tables);
ArenaTables.Write(tables);
BattleTables.Write(tables);
CampaignTables.Write(tables);
CityTables.Write(tables);
GuideTables.Write(tables);
HeroTables.Write(tables);
ItemTables.Write(tables);
MissionTables.Write(tables);
PlayerTables.Write(tables);
ShopTables.Write(tables);
SkillTables.Write(tables);
SocialTables.Write(tables);
SoldierTables.Write(tables);
SystemTables.Write(tables);

foreach (string problem in tables.Problems) Console.Error.WriteLine($"content : error VG1: {problem}");
if (tables.Problems.Count > 0) return 1;

foreach ((string name, byte[] bytes) in tables.Files())
{
    Directory.CreateDirectory(Path.Combine(target, "configdata"));
    File.WriteAllBytes(Path.Combine(target, "configdata", name.ToLowerInvariant() + ".assets"), bytes);
}
return 0;
