namespace VelkGame.Content;

static class SoldierTables
{
    public static void Write(TableSet t)
    {
    }
}
