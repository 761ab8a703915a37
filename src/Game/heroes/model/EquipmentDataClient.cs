namespace VelkGame;

/// <summary>Extensions of <see cref="EquipmentData"/> that depend on the player's items.</summary>
public static class EquipmentDataClient
{
    private static PlayerContext Player => PlayerContext.Instance;

    extension(EquipmentData item)
    {
        public int m_CurrNum => Player.GetItemNumByConfigID(item.m_EquipmentID);

        /// <summary>
        /// Whether the player has the item, can craft it, or neither. Items that heroes are already equipped with don't count.
        /// </summary>
        public EMEquipmentState m_State
        {
            get
            {
                if (item.m_CurrNum >= item.m_NeedNum) return EMEquipmentState.HasEquipment;
                return item.CanQuickCompose ? EMEquipmentState.HasCompose : EMEquipmentState.NoCompose;
            }
        }

        /// <summary>Whether the player has all direct ingredients of the item.</summary>
        public bool CanCompose =>
            item.m_ComposeList.Count > 0
            && item.m_ComposeList.TrueForAll(part => Player.GetItemNumByConfigID(part.m_Key) >= part.m_Value);

        /// <summary>Whether the player can craft the item, including any missing components.</summary>
        public bool CanQuickCompose => Player.m_DevelopData.CanQuickCompose(item.m_EquipmentID, item.m_NeedNum);
    }
}
