using Guide;

namespace VelkGame
{
    /// <summary>A dialogue in front of a picture. The narrator's text appears on black.</summary>
    [Screen(ComDef.SceneDialogue, Order = 2, ResourceBar = ResourceLabShowType.Hide)]
    public sealed class SceneDialogueUITask : PanelTask<UI_SceneDialogue>
    {
        public SceneDialogueUITask(string name) : base(name) => IsTransparent = true;

        protected override void StartUpdateView()
        {
            if (GetClassParam<DialogueUIParam>("param") is { } talk) panel.Show(talk, Scope, Close);
        }
    }
}

namespace Guide
{
    public partial class UI_SceneDialogue
    {
        private const int Narration = 2;
        private const double EndDelay = 0.25, ShakeSeconds = 1.8;
        private const float ShakeReach = 10, FigureHeight = 560, FigureWidth = 420;

        private DialogueUIParam _talk = null!;
        private GuideSceneTalkConfig? m_Config;
        private Scope _open = null!;
        private Action _close = null!;
        private string[] m_NarratageWords = [];
        private int m_CurIdx, m_CurBlackIdx;
        private bool m_Ending;

        protected override void OnBuilt()
        {
            m_Next.Clicked.Set(() =>
            {
                if (m_Ending) return;
                if (m_Config != null) GuideManager.ProcessEndType(m_Config.EndOperate);
                PlayNext();
            });
            m_Skip.Clicked.Set(End);
            m_Skip.BringToFront();
            // Developers can skip all tutorials from here.
            m_CompleteAllGuide.Visible = App.Current.Store.GetInt(ComDef.GuideTest) != 0;
            m_CompleteAllGuide.Clicked.Set(() =>
            {
                _close();
                GuideManager.Instance.TestCompleteAllGuide();
            });
            m_BlackSkip.Clicked.Set(() =>
            {
                if (m_Next.Visible)
                {
                    m_Next.Click();
                    return;
                }
                foreach (Node word in m_BlackWord.Children) ((UI_TextComp)word).m_t0.Stop();
                while (m_CurBlackIdx < m_NarratageWords.Length) AddLine();
                m_Next.Visible = true;
                m_Next.IgnoreClicks(GuideTalk.MinTextSeconds);
            });
        }

        internal void Show(DialogueUIParam talk, Scope open, Action close)
        {
            (_talk, _open, _close) = (talk, open, close);
            m_CurIdx = -1;
            m_Ending = false;
            PlayNext();
        }

        private void PlayNext()
        {
            do
            {
                if (++m_CurIdx >= _talk.m_DialogueIds.Count)
                {
                    End();
                    return;
                }
                m_Config = ConfigDataMgr.Instance.GuideSceneTalkConfigs.Value?[_talk.m_DialogueIds[m_CurIdx]];
                if (m_Config == null)
                    Debug.LogError(
                        $"-- guide UI_SceneDialogue PlayNext GuideSceneTalkConfigs have no key {_talk.m_DialogueIds[m_CurIdx]}");
            }
            while (m_Config == null);

            m_Next.IgnoreClicks(GuideTalk.MinTextSeconds);
            GuideManager.ProcessEndType(m_Config.StartOperate);
            m_Npc1.Visible = m_Npc2.Visible = m_Npc3.Visible = false;
            m_Next.Visible = true;
            m_Holder1.m_Npc1Holder.SetContent(null);
            m_Holder2.m_Npc2Holder.SetContent(null);
            m_Narratage.Visible = m_Config.AppearanceType == Narration;
            if (m_Config.AppearanceType == Narration) ShowNarration();
            else ShowSpeaker(m_Config);
            GuideTalk.PlayVoice(m_Config.AudioID);
        }

        private void ShowSpeaker(GuideSceneTalkConfig line)
        {
            m_NpcBg.Url = $"ui://Guide/SceneBg{line.SceneID}";
            if (line.IfShock == 1) Shake();
            string words = Localize(line.TalkText);
            if (GuideTalk.FindSpeaker(line.HeroID, line.HeroExpression) is not var (picture, name))
            {
                m_Npc3.m_Text.Text = words;
                m_Npc3.Visible = true;
                return;
            }
            bool bLeft = line.AppearanceType == (int)GuideDialogueAppearanceType.Left;
            float zoom = line.HeroZoom / 10f;
            var figure = new Loader { Url = PathUtil.GetCommonIconURL(picture), Fit = LoaderFit.Inside };
            figure.SetSize(FigureWidth * zoom, FigureHeight * zoom);
            figure.SetPosition(-figure.Width / 2, -figure.Height);
            (bLeft ? m_Holder1.m_Npc1Holder : m_Holder2.m_Npc2Holder).SetContent(figure);
            (Text title, Text text) = bLeft ? (m_Npc1.m_Name, m_Npc1.m_Text) : (m_Npc2.m_Name, m_Npc2.m_Text);
            title.Text = name;
            text.Text = words;
            // Hide the button until the character has appeared, so that a double tap doesn't skip the text.
            m_Next.Visible = false;
            (bLeft ? m_Holder1.m_t0 : m_Holder2.m_t0).Play(() =>
            {
                if (m_Config != line) return;
                m_Npc1.Visible = bLeft;
                m_Npc2.Visible = !bLeft;
                m_Next.Visible = true;
            });
        }

        /// <summary>
        /// Shows the narrator's lines one after another. A tap shows all that are left, the next tap continues.
        /// </summary>
        private void ShowNarration()
        {
            m_Next.Visible = false;
            m_NarratageWords = m_Config!.TalkText.Split('|');
            m_CurBlackIdx = 0;
            m_BlackWord.RemoveAllItems();
            ShowNextLine();
        }

        private void ShowNextLine()
        {
            m_Next.Visible = m_CurBlackIdx >= m_NarratageWords.Length;
            if (!m_Next.Visible) AddLine().m_t0.Play(ShowNextLine);
        }

        private UI_TextComp AddLine()
        {
            var words = (UI_TextComp)m_BlackWord.AddItem();
            words.Title = Localize(m_NarratageWords[m_CurBlackIdx++]);
            return words;
        }

        private void Shake() => Tween.Run(ShakeSeconds, part =>
        {
            float reach = ShakeReach * (1 - part);
            m_NpcBg.OffsetX = reach * MathF.Sin(part * 157);
            m_NpcBg.OffsetY = reach * MathF.Cos(part * 131);
        }).OwnedBy(_open);

        private void End()
        {
            if (m_Ending) return;
            m_Ending = true;
            App.Current.After(EndDelay, () =>
            {
                m_Config = null;
                Action? next = _talk.m_CB;
                if (!_talk.m_NotCloseSelf) _close();
                next?.Invoke();
            }, _open);
        }
    }
}
