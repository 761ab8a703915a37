namespace VelkGame.Content;

static class GuideTables
{
    public static void Write(TableSet t)
    {
    }
}
