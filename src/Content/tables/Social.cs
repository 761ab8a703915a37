namespace VelkGame.Content;

static class SocialTables
{
    public static void Write(TableSet t)
    {
    }
}
