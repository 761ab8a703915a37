namespace VelkGame.Content;

static class ShopTables
{
    public static void Write(TableSet t)
    {
        VipTables.Write(t);
    }
}
