using System.Numerics;
using Common;

namespace PVE;

/// <summary>Buttons for the dungeons of the open chapter, placed on the map.</summary>
public partial class UI_DungeonListPanel
{
    /// <summary>Offset from a button's top left corner to the point that marks the dungeon's position on the map.</summary>
    private static readonly Vector2 AnchorPoint = new(68, 126);

    private List<Dungeon> _dungeons = [];

    /// <summary>Shows the dungeons of a chapter.</summary>
    /// <param name="onPressedChanged">
    /// Called with the index of a dungeon when its button is pressed (true) or released (false).
    /// </param>
    public void Open(int chapterId, Action<Dungeon> onEnter, Action<int, bool> onPressedChanged)
    {
        Close();
        Visible = true;
        _dungeons = WorldMap.Instance.GetDungeonListByChapterId(chapterId);
        for (int i = 0; i < _dungeons.Count; i++) Add(CreateButton(i, onEnter, onPressedChanged));
        Refresh();
    }

    public void Close()
    {
        RemoveAll(dispose: true);
        _dungeons = [];
    }

    public void Refresh()
    {
        for (int i = 0; i < _dungeons.Count; i++) ((UI_DungeonBtn)ChildAt(i)).Refresh(i, _dungeons[i]);
    }

    /// <summary>Moves each button to its dungeon's position on the screen, which changes whenever the camera moves.</summary>
    public void UpdatePositions(Func<int, Vector2?> getPosition)
    {
        for (int i = 0; i < ChildCount; i++)
        {
            if (getPosition(i) is { } position)
                ChildAt(i).SetPosition(position.X - AnchorPoint.X, position.Y - AnchorPoint.Y);
        }
    }

    /// <summary>Returns the button that the tutorial highlights for a dungeon.</summary>
    public Node? GetListItem(int index) => Children.ElementAtOrDefault(index);

    private UI_DungeonBtn CreateButton(int index, Action<Dungeon> onEnter, Action<int, bool> onPressedChanged)
    {
        var button = UI_DungeonBtn.CreateInstance();
        button.Name = $"Dungeon{index}";
        button.TouchBegan.Set(() => onPressedChanged(index, true));
        button.TouchEnded.Set(() => onPressedChanged(index, false));
        button.Clicked.Set(() => EnterIfUnlocked(_dungeons[index], onEnter));
        return button;
    }

    private static void EnterIfUnlocked(Dungeon dungeon, Action<Dungeon> onEnter)
    {
        if (dungeon.unlocked)
            onEnter(dungeon);
        else
            TipsUtil.OpenTips(Texts.AreaLocked);
    }
}

public partial class UI_DungeonBtn
{
    public void Refresh(int index, Dungeon dungeon)
    {
        List<WorldMap.Node> nodes = WorldMap.Instance.GetNodeyListByDungeonId(dungeon.config.DungeonID);
        bool isCompleted = dungeon.passed || nodes.TrueForAll(node => node.IsPassed);
        m_Number.Text = $"{index + 1}";
        m_StarNumber.m_StarT.Text = $"{dungeon.star}/{nodes.Count * CampaignRules.StarsPerNode}";
        m_StarNumber.Visible = m_Number.Visible = dungeon.unlocked;
        Node lockIcon = m_Unlock;
        lockIcon.Visible = m_NameBg.Grayed = !dungeon.unlocked;
        // Crossed swords mark the dungeon that the player has to complete next.
        m_Sward.Visible = dungeon.unlocked && !isCompleted;
        m_TipRing.Visible = dungeon.unlocked && dungeon.Chests.Contains(RECEIVE_STATUS.STATUS_RECEIVABLE);

        // Play the effect for a new dungeon once, as soon as the player can see it.
        if (dungeon.isNew && VisibleInTree)
        {
            dungeon.isNew = false;
            FXManager.ShowEffectAtPackage(PVEDefine.EffectUnlockDungeon, m_Fx);
        }
    }
}
