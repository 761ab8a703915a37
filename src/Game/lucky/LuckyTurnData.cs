using Common;

namespace VelkGame;

/// <summary>A card that shows a new hero, fragments of a hero, a soldier or an item.</summary>
public sealed class LuckyTurnData
{
    private const int MinSpecialRating = 3;

    private LuckyTurnData(Item item, IS_HERO isHero)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        serverItem = item;
        itemListConfig = config.GetItemListConfig(item.configId);
        int role = (ItemBase.ItemType)(itemListConfig?.Type ?? 0) switch
        {
            ItemBase.ItemType.Hero => item.configId,
            ItemBase.ItemType.HeroPart when isHero == IS_HERO.THIS_HERO => config.GetRoleId4DebrisId(item.configId),
            _ => 0,
        };
        if (role != 0 && config.GetRoleListConfig4ID(role) is { } hero)
        {
            type = role == item.configId ? EMLuckyItemType.Hero : EMLuckyItemType.Hero_Debris;
            heroDevelopData = new(item.instanceId, hero, HeroOwner.Player);
        }
        else if (itemListConfig?.Type == (int)ItemBase.ItemType.Soldier
            && config.GetSoldierListConfig4ID(item.configId) is { } soldier)
        {
            type = EMLuckyItemType.Soldier;
            soldierDevelopData = new(item.instanceId, soldier, config);
        }
        else
        {
            type = EMLuckyItemType.Item;
        }
    }

    public EMLuckyItemType type { get; }
    public ItemListConfig? itemListConfig { get; }
    public Item serverItem { get; }

    /// <summary>The hero on the card, even if the player only gets fragments; null on other cards.</summary>
    public HeroDevelopData? heroDevelopData { get; }

    public SoldierDevelopData? soldierDevelopData { get; }

    /// <summary>Whether the card has been turned.</summary>
    public bool isTurn { get; set; }

    /// <summary>Whether a pop-up introduces the hero or soldier.</summary>
    public bool IsSpecial => heroDevelopData != null || soldierDevelopData?.m_Rating >= MinSpecialRating;

    /// <summary>The rarity, from 0 to 5.</summary>
    public int Rarity =>
        heroDevelopData != null ? heroDevelopData.m_Rating + 1
        : soldierDevelopData != null ? soldierDevelopData.m_Rating + 1
        : Math.Clamp(itemListConfig?.Star ?? 0, 0, 5);

    /// <param name="isHero">Whether fragments replace a hero whom the player already has.</param>
    public static LuckyTurnData Create(Item item, IS_HERO isHero = IS_HERO.THIS_ITEM) => new(item, isHero);
}
