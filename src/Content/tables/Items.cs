namespace VelkGame.Content;

static class ItemTables
{
    public static void Write(TableSet t)
    {
    }
}
