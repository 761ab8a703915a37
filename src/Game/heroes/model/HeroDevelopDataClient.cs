namespace VelkGame;

/// <summary>Extensions of <see cref="HeroDevelopData"/> that depend on what the player owns.</summary>
public static class HeroDevelopDataClient
{
    private static DevelopDataMgr Owned => PlayerContext.Instance.m_DevelopData;

    extension(HeroDevelopData hero)
    {
        public bool m_HasCanEquip => hero.m_EquipmentList.Exists(slot => !slot.m_Equiped && IsOwnedOrCraftable(slot));
        public bool AllEquipmentHas => hero.m_EquipmentList.TrueForAll(slot => slot.m_Equiped || IsOwnedOrCraftable(slot));

        public int FragmentNum => PlayerContext.Instance.GetItemNumByConfigID(hero.m_FragmentID);
        public bool FragmentEnough => hero.FragmentNum >= hero.StarUpFragmentNeeds;
        public bool StarUpConsumeEnough => PlayerContext.UserBase.Coin >= hero.StarUpConsume;

        /// <summary>
        /// Whether to show a notification badge on the hero. Only heroes in a team get one, and only if the player can promote
        /// them, equip them or add a star.
        /// </summary>
        public bool NeedPointState =>
            hero.m_FormationList.Count > 0 && (CanAddStar(hero) || CanPromote(hero) || hero.m_HasCanEquip);

        public void SetIsNew(bool isNew)
        {
            hero.m_IsNew = isNew;
            if (isNew) Owned.AddNewHero(hero.m_Uid);
            else Owned.RemoveNewHero(hero.m_Uid);
        }

        public void InitHeroFormationList() => hero.m_FormationList = Owned.GetHeroFormationList(hero.m_Uid);
    }

    extension(DevelopPropertyItem attribute)
    {
        public string m_Name => ConfigDataMgr.Instance.GetLanguageSetting(attribute.m_Config.Name);
    }

    private static bool CanAddStar(HeroDevelopData hero)
    {
        if (hero.m_Stars >= hero.m_TopStars || !hero.FragmentEnough) return false;

        int unlockLevel = ConfigDataMgr.Instance.GetFunctionUnlockLevel(ProgressionRules.HeroStarsFunction);
        return PlayerContext.UserBase.Level >= unlockLevel;
    }

    private static bool CanPromote(HeroDevelopData hero) =>
        hero.m_Quality < hero.m_TopQuality && hero.m_AllEquiped && hero.AtTopLevel;

    private static bool IsOwnedOrCraftable(EquipmentData slot) =>
        slot.m_State is EMEquipmentState.HasCompose or EMEquipmentState.HasEquipment;
}
