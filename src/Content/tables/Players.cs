namespace VelkGame.Content;

static class PlayerTables
{
    public static void Write(TableSet t)
    {
    }
}
