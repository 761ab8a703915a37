using PVP;

namespace PVP
{
    /// <summary>Pop-up shown when the player reaches a higher grade.</summary>
    public partial class UI_Segment : ISelfClosing
    {
        public void Init(Action close) => m_Anywhere.Clicked.Set(() =>
        {
            close();
            EventManager.BrocastT(ComDef.EMArenaEventType.PopQueue);
        });

        public void Refresh()
        {
            int grade = PlayerContext.Instance.arenaData.Grade;
            if (ConfigDataMgr.Instance.GetArenaLevelConfigList().ElementAtOrDefault(grade - 1) is not { } row) return;
            m_BaoXiang.Url = $"{ArenaDefine.Preffix}dan_grading_{grade - 1}";
            m_RankLevelValue.Text = $"{row.Integral}+";
            m_Word1.Text = Words.Of(Texts.PromotedTo, Words.Of(row.Name));
            FXManager.ShowEffectAtPackage("fx_UI_JJC_lvlup", m_Middle);
            FXManager.ShowEffectAtPackage("fx_UI_JJC_lvlup2", m_Upper);
        }
    }
}

namespace VelkGame
{
    [Screen(ArenaDefine.GradeUp, Group = 3, Order = 2, Modal = true)]
    public sealed class ArenaGradeUpUITask(string name) : PanelTask<UI_Segment>(name)
    {
        protected override void StartUpdateView() => panel.Refresh();
    }
}
