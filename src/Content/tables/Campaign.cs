namespace VelkGame.Content;

static class CampaignTables
{
    public static void Write(TableSet t)
    {
    }
}
