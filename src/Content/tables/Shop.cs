namespace VelkGame.Content;

static class ShopTables
{
    public static void Write(TableSet t)
    {
        ChestTables.Write(t);
        VipTables.Write(t);
    }
}
