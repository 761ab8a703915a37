/*
 * Defines plain row types for soldiers and for the cost of raising their level and star. The
 * upgrade rows don't hold a reference to a soldier row, so the reader has to match them by value.
 */
namespace VelkGame;

public class SoldierListConfig
{
    public int ID { get; set; }
    public int SoldierID { get; set; }
    public string BigIcon { get; set; } = "";
    public int Rating { get; set; }
    public int InitialStar { get; set; }
    public int Element { get; set; }
    public string BaseAttribute { get; set; } = "";
    public string UpAttribute { get; set; } = "";
    public int TopStar { get; set; }
    public int Gender { get; set; }
}

public class SoldierLevelUpConfig
{
    public int ID { get; set; }
    /// <summary>
    /// Level rows carry a rating but no soldier ID, whereas star rows carry a SoldierID.
    /// </summary>
    public int Rating { get; set; }
    public int Level { get; set; }
    public int UpExp { get; set; }
    public int TotalExp { get; set; }
    public int FurnishExp { get; set; }
    public int UpCurrency { get; set; }
    public int TotalCurrency { get; set; }
    public int Consume { get; set; }
}

public class SoldierStarUpConfig
{
    public int ID { get; set; }
    public int SoldierID { get; set; }
    public int Star { get; set; }
    public string Attribute { get; set; } = "";
    public int SoldierConsume { get; set; }
    /// <summary>
    /// Stored beside SoldierConsume, not derived from it.
    /// </summary>
    public int TotalSoldier { get; set; }
    public string ConsumeList { get; set; } = "";
    public int FurnishExp { get; set; }
    public int Consume { get; set; }
    public string BUFF { get; set; } = "";
}
