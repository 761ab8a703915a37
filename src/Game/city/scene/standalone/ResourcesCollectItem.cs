namespace VelkGame;

/// <summary>
/// A resource's icon that falls on a plot and disappears. Add it to the <see cref="AreaItem"/> whose resources were collected.
/// </summary>
public sealed class ResourcesCollectItem : Loader
{
    private const float Size = 60, DropHeight = 200;

    public ResourcesCollectItem(EMResourcesType type)
    {
        Url = PathUtil.GetCommonIconURL(ConfigDataMgr.Instance.GetItemIconByID((int)type) ?? "");
        SetSize(Size, Size);
        SetPosition(-Size / 2, -Size / 2 - DropHeight);
        this.MoveYTo(-Size / 2, 0.75).Delay(0.5).Ease(Ease.InQuad).OnComplete(Dispose);
    }
}
