namespace VelkGame.Content;

static class AllianceTables
{
    public static void Write(TableSet t)
    {
    }
}
