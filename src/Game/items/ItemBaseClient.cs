namespace VelkGame;

/// <summary>The client's part of <see cref="ItemBase"/>.</summary>
public static class ItemBaseClient
{
    extension(ItemBase)
    {
        /// <summary>Creates an item. If no item has this ID, logs an error and returns null.</summary>
        public static ItemBase? CreateItem(int instanceId, int configId, int count)
        {
            ItemListConfig? config = ConfigDataMgr.Instance.GetItemListConfig(configId);
            if (config == null)
            {
                Debug.LogError($"ItemListConfig表中id={configId}的配置不存在");
                return null;
            }

            // Heroes and soldiers get the ID from their table row, even if it differs from the requested one.
            bool isUnit = config.Type is (int)ItemBase.ItemType.Hero or (int)ItemBase.ItemType.Soldier;
            int itemId = isUnit ? config.ItemID : configId;
            return new ItemBase(instanceId, itemId, count, config);
        }
    }
}
