namespace VelkGame.Content;

static class ActivityTables
{
    public static void Write(TableSet t)
    {
    }
}
