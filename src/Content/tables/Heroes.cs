namespace VelkGame.Content;

static class HeroTables
{
    public static void Write(TableSet t)
    {
    }
}
