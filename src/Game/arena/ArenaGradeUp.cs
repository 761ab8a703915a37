/*
 * Announces a higher grade. The arena panel opens this screen from its pop-up queue, and closing
 * it raises PopQueue so that the queue continues.
 */
using PVP;

namespace PVP
{
    /// <summary>Pop-up shown when the player reaches a higher grade.</summary>
    public partial class UI_Segment : IClosablePanel
    {
        public void Init(Action close) => m_Anywhere.Clicked.Set(() =>
        {
            // PopQueue can open the next pop-up immediately, so this one closes first.
            close();
            EventManager.BrocastT(ComDef.EMArenaEventType.PopQueue);
        });

        public void Refresh()
        {
            // Grade 3 uses index 2 and dan_grading_2; grade 0 gives -1, which finds no entry and
            // leaves the panel unchanged.
            int index = PlayerContext.Instance.arenaData.Grade - 1;
            ArenaDanGradingConfig? grade = ConfigDataMgr.Instance.GetArenaLevelConfigList().ElementAtOrDefault(index);
            if (grade == null) return;

            m_BaoXiang.Url = $"{ArenaDefine.Preffix}dan_grading_{index}";
            m_RankLevelValue.Text = $"{grade.Integral}+";
            m_Word1.Text = Localize(Texts.PromotedTo, Localize(grade.Name));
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
