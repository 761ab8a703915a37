using Common;

namespace VelkGame;

/// <summary>A card that shows a new hero, fragments of a hero, a soldier or an item.</summary>
public sealed class LuckyTurnData
{
    /// <summary>Soldiers with at least this rating are introduced in a pop-up.</summary>
    private const int MinSpecialRating = 3;

    private LuckyTurnData(Item item, IS_HERO isHero)
    {
        ConfigDataMgr config = ConfigDataMgr.Instance;
        serverItem = item;
        itemListConfig = config.GetItemListConfig(item.configId);

        // Unknown heroes and soldiers are shown as plain items.
        type = EMLuckyItemType.Item;
        var itemType = (ItemBase.ItemType)(itemListConfig?.Type ?? 0);
        bool isHeroFragment = itemType == ItemBase.ItemType.HeroPart && isHero == IS_HERO.THIS_HERO;
        if (itemType == ItemBase.ItemType.Hero || isHeroFragment)
        {
            int heroId = isHeroFragment ? config.GetRoleId4DebrisId(item.configId) : item.configId;
            RoleListConfig? hero = heroId == 0 ? null : config.GetRoleListConfig4ID(heroId);
            if (hero == null) return;

            type = isHeroFragment ? EMLuckyItemType.Hero_Debris : EMLuckyItemType.Hero;
            heroDevelopData = new(item.instanceId, hero, HeroOwner.Player);
        }
        else if (itemType == ItemBase.ItemType.Soldier)
        {
            SoldierListConfig? soldier = config.GetSoldierListConfig4ID(item.configId);
            if (soldier == null) return;

            type = EMLuckyItemType.Soldier;
            soldierDevelopData = new(item.instanceId, soldier, config);
        }
    }

    public EMLuckyItemType type { get; }
    public ItemListConfig? itemListConfig { get; }
    public Item serverItem { get; }

    /// <summary>
    /// The hero shown on the card, even if the card only gives fragments of that hero; null if the card shows something else.
    /// </summary>
    public HeroDevelopData? heroDevelopData { get; }

    public SoldierDevelopData? soldierDevelopData { get; }

    /// <summary>Whether the card has been turned.</summary>
    public bool isTurn { get; set; }

    /// <summary>Whether a pop-up introduces the hero or soldier.</summary>
    public bool IsSpecial => heroDevelopData != null || soldierDevelopData?.m_Rating >= MinSpecialRating;

    /// <summary>The card's rarity, from 0 to 5.</summary>
    public int Rarity
    {
        get
        {
            if (heroDevelopData != null) return heroDevelopData.m_Rating + 1;
            if (soldierDevelopData != null) return soldierDevelopData.m_Rating + 1;
            return Math.Clamp(itemListConfig?.Star ?? 0, 0, 5);
        }
    }

    /// <param name="isHero">
    /// Whether the player gets fragments instead of a hero whom they already have. If so, the card shows that hero.
    /// </param>
    public static LuckyTurnData Create(Item item, IS_HERO isHero = IS_HERO.THIS_ITEM) => new(item, isHero);
}
