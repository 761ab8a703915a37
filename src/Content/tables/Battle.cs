namespace VelkGame.Content;

static class BattleTables
{
    public static void Write(TableSet t)
    {
    }
}
