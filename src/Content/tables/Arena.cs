namespace VelkGame.Content;

static class ArenaTables
{
    public static void Write(TableSet t)
    {
    }
}
