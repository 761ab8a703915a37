using Common;

namespace VelkGame;

/// <summary>A card that shows what the player got: a hero, fragments of one, a soldier or an item.</summary>
public sealed class LuckyTurnData
{
    private const int Special = 3;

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

    /// <summary>The hero, also of a card that shows fragments of him.</summary>
    public HeroDevelopData? heroDevelopData { get; }

    public SoldierDevelopData? soldierDevelopData { get; }

    /// <summary>The player has turned the card.</summary>
    public bool isTurn { get; set; }

    /// <summary>Whoever comes here steps forward and is greeted.</summary>
    public bool IsSpecial => heroDevelopData != null || soldierDevelopData?.m_Rating >= Special;

    /// <summary>How rare it is, from 0 to 5.</summary>
    public int Rarity =>
        heroDevelopData != null ? heroDevelopData.m_Rating + 1
        : soldierDevelopData != null ? soldierDevelopData.m_Rating + 1
        : Math.Clamp(itemListConfig?.Star ?? 0, 0, 5);

    /// <param name="isHero">Whether fragments came in a hero's place.</param>
    public static LuckyTurnData Create(Item item, IS_HERO isHero = IS_HERO.THIS_ITEM) => new(item, isHero);
}
