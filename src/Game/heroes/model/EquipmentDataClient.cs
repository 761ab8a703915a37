namespace VelkGame;

/// <summary>The client's half of <see cref="EquipmentData"/>: whether the player has the item or can make it.</summary>
public static class EquipmentDataClient
{
    private static PlayerContext Player => PlayerContext.Instance;

    extension(EquipmentData item)
    {
        public int m_CurrNum => Player.GetItemNumByConfigID(item.m_EquipmentID);

        /// <summary>Whether the player has the item or could make it; it says nothing about wearing.</summary>
        public EMEquipmentState m_State =>
            item.m_CurrNum >= item.m_NeedNum ? EMEquipmentState.HasEquipment
            : item.CanQuickCompose ? EMEquipmentState.HasCompose
            : EMEquipmentState.NoCompose;

        /// <summary>Whether the player holds what one step of composing takes.</summary>
        public bool CanCompose =>
            item.m_ComposeList.Count > 0
            && item.m_ComposeList.TrueForAll(part => Player.GetItemNumByConfigID(part.m_Key) >= part.m_Value);

        /// <summary>Whether the player can make the item in as many steps as it takes.</summary>
        public bool CanQuickCompose => Player.m_DevelopData.CanQuickCompose(item.m_EquipmentID, item.m_NeedNum);
    }
}
