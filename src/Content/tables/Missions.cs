namespace VelkGame.Content;

static class MissionTables
{
    public static void Write(TableSet t)
    {
    }
}
