namespace VelkGame.Content;

static class SystemTables
{
    public static void Write(TableSet t)
    {
    }
}
