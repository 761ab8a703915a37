namespace VelkGame.Content;

static class SkillTables
{
    public static void Write(TableSet t)
    {
    }
}
