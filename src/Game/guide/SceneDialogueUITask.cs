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
        private Scope _openScope = null!;
        private Action _close = null!;
        private string[] m_NarratageWords = [];
        private int m_CurIdx, m_CurBlackIdx;
        private bool m_Ending;

        protected override void OnBuilt()
        {
            m_Next.Clicked.Set(OnNextClick);
            m_BlackSkip.Clicked.Set(OnNarrationClick);
            m_Skip.Clicked.Set(EndDialogue);
            m_Skip.BringToFront();

            // Developers can skip all tutorials from here.
            m_CompleteAllGuide.Visible = App.Current.Store.GetInt(ComDef.GuideTest) != 0;
            m_CompleteAllGuide.Clicked.Set(() =>
            {
                _close();
                GuideManager.Instance.TestCompleteAllGuide();
            });
        }

        internal void Show(DialogueUIParam talk, Scope open, Action close)
        {
            _talk = talk;
            _openScope = open;
            _close = close;
            m_CurIdx = -1;
            m_Ending = false;
            PlayNext();
        }

        private void OnNextClick()
        {
            if (m_Ending) return;

            if (m_Config != null) GuideManager.ProcessEndType(m_Config.EndOperate);
            PlayNext();
        }

        /// <summary>Shows the rest of the narrator's lines, or continues the dialogue if all of them are visible.</summary>
        private void OnNarrationClick()
        {
            if (m_Next.Visible)
            {
                m_Next.Click();
                return;
            }

            foreach (Node line in m_BlackWord.Children) ((UI_TextComp)line).m_t0.Stop();
            while (m_CurBlackIdx < m_NarratageWords.Length) AddNarrationLine();
            m_Next.Visible = true;
            m_Next.IgnoreClicks(GuideTalk.MinTextSeconds);
        }

        private void PlayNext()
        {
            if (!MoveToNextLine())
            {
                EndDialogue();
                return;
            }

            m_Next.IgnoreClicks(GuideTalk.MinTextSeconds);
            GuideManager.ProcessEndType(m_Config!.StartOperate);
            // Remove the texts and characters of the previous line.
            m_Npc1.Visible = m_Npc2.Visible = m_Npc3.Visible = false;
            m_Next.Visible = true;
            m_Holder1.m_Npc1Holder.SetContent(null);
            m_Holder2.m_Npc2Holder.SetContent(null);

            bool isNarration = m_Config.AppearanceType == Narration;
            m_Narratage.Visible = isNarration;
            if (isNarration)
                ShowNarration();
            else
                ShowSpeaker(m_Config);
            GuideTalk.PlayVoice(m_Config.AudioID);
        }

        /// <summary>Moves to the next line of the dialogue. Lines that don't exist are skipped.</summary>
        /// <returns>False if there are no more lines.</returns>
        private bool MoveToNextLine()
        {
            for (m_CurIdx++; m_CurIdx < _talk.m_DialogueIds.Count; m_CurIdx++)
            {
                int id = _talk.m_DialogueIds[m_CurIdx];
                m_Config = ConfigDataMgr.Instance.GuideSceneTalkConfigs.Value?[id];
                if (m_Config != null) return true;
                Debug.LogError($"-- guide UI_SceneDialogue PlayNext GuideSceneTalkConfigs have no key {id}");
            }
            return false;
        }

        private void ShowSpeaker(GuideSceneTalkConfig line)
        {
            m_NpcBg.Url = $"ui://Guide/SceneBg{line.SceneID}";
            if (line.IfShock == 1) ShakePicture();

            string text = Localize(line.TalkText);
            if (GuideTalk.FindSpeaker(line.HeroID, line.HeroExpression) is not var (picture, name))
            {
                // The narrator has no picture and no name.
                m_Npc3.m_Text.Text = text;
                m_Npc3.Visible = true;
                return;
            }

            Loader figure = CreateFigure(picture, zoom: line.HeroZoom / 10f);
            bool isLeft = line.AppearanceType == (int)GuideDialogueAppearanceType.Left;
            if (isLeft)
            {
                m_Holder1.m_Npc1Holder.SetContent(figure);
                m_Npc1.m_Name.Text = name;
                m_Npc1.m_Text.Text = text;
            }
            else
            {
                m_Holder2.m_Npc2Holder.SetContent(figure);
                m_Npc2.m_Name.Text = name;
                m_Npc2.m_Text.Text = text;
            }
            // The text is still hidden. It appears together with its speech bubble after the entrance.
            PlayEntrance(line, isLeft);
        }

        /// <summary>Moves the speaker into the picture, and then shows what they say.</summary>
        private void PlayEntrance(GuideSceneTalkConfig line, bool isLeft)
        {
            // Hide the button until the character has appeared, so that a double tap doesn't skip the text.
            m_Next.Visible = false;
            Transition entrance = isLeft ? m_Holder1.m_t0 : m_Holder2.m_t0;
            entrance.Play(() =>
            {
                // The dialogue may have ended in the meantime.
                if (m_Config != line) return;

                m_Npc1.Visible = isLeft;
                m_Npc2.Visible = !isLeft;
                m_Next.Visible = true;
            });
        }

        private static Loader CreateFigure(string picture, float zoom)
        {
            var figure = new Loader { Url = PathUtil.GetCommonIconURL(picture), Fit = LoaderFit.Inside };
            figure.SetSize(FigureWidth * zoom, FigureHeight * zoom);
            figure.SetPosition(-figure.Width / 2, -figure.Height);
            return figure;
        }

        /// <summary>
        /// Shows the narrator's lines one after another. The first tap shows all remaining lines, and the next tap continues the
        /// dialogue.
        /// </summary>
        private void ShowNarration()
        {
            m_Next.Visible = false;
            m_NarratageWords = m_Config!.TalkText.Split('|');
            m_CurBlackIdx = 0;
            m_BlackWord.RemoveAllItems();
            ShowNextNarrationLine();
        }

        private void ShowNextNarrationLine()
        {
            m_Next.Visible = m_CurBlackIdx >= m_NarratageWords.Length;
            if (!m_Next.Visible) AddNarrationLine().m_t0.Play(ShowNextNarrationLine);
        }

        private UI_TextComp AddNarrationLine()
        {
            var line = (UI_TextComp)m_BlackWord.AddItem();
            line.Title = Localize(m_NarratageWords[m_CurBlackIdx]);
            m_CurBlackIdx++;
            return line;
        }

        private void ShakePicture()
        {
            // Different speeds make the movement look random.
            const float speedX = 157, speedY = 131;
            Tween.Run(ShakeSeconds, part =>
            {
                float reach = ShakeReach * (1 - part);
                m_NpcBg.OffsetX = reach * MathF.Sin(part * speedX);
                m_NpcBg.OffsetY = reach * MathF.Cos(part * speedY);
            }).OwnedBy(_openScope);
        }

        private void EndDialogue()
        {
            if (m_Ending) return;

            m_Ending = true;
            App.Current.After(EndDelay, () =>
            {
                // A speaker who is still moving into the picture must not say anything anymore.
                m_Config = null;
                Action? next = _talk.m_CB;
                if (!_talk.m_NotCloseSelf) _close();
                next?.Invoke();
            }, _openScope);
        }
    }
}
