namespace VelkGame.Content;

static class CityTables
{
    public static void Write(TableSet t)
    {
    }
}
