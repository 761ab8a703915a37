/*
 * Plays a dialogue line by line. PlotDialogueUITask hands the dialogue and its own Close to
 * UI_PlotDialogue.Show, and each click on m_Next then runs PlayNext, which finds the next existing
 * line, gives it to the Speaker on its side, adds a bubble and plays the voice. _currentSpeaker
 * links the two sides: it decides who steps back and which animation the new speaker gets. When
 * the lines run out or m_Skip is clicked, EndDialogue clears the panel, closes the screen and runs
 * the dialogue's callback.
 */
using Guide;

namespace VelkGame
{
    /// <summary>A dialogue between two characters. Their lines appear as speech bubbles in a list.</summary>
    [Screen(ComDef.PlotDialogue, Order = 2)]
    public sealed class PlotDialogueUITask(string name) : PanelTask<UI_PlotDialogue>(name)
    {
        protected override void StartUpdateView()
        {
            if (GetClassParam<DialogueUIParam>("param") is { } talk) panel.Show(talk, Close);
        }
    }
}

namespace Guide
{
    public partial class UI_PlotDialogue
    {
        private const string Left = "ui://Guide/Message1", Right = "ui://Guide/Message2";

        private DialogueUIParam _talk = null!;
        private Action _close = null!;
        private Speaker _leftSpeaker = null!, _rightSpeaker = null!;
        private Speaker? _currentSpeaker;
        private int m_CurIdx;

        protected override void OnBuilt()
        {
            _leftSpeaker = new(
                m_Role1, m_Role1.m_Npc1, m_Role1.m_Emoji, m_Role1.m_c1, enter: m_t1, shake: m_t3, stepBack: m_t5);
            _rightSpeaker = new(
                m_Role2, m_Role2.m_Npc1, m_Role2.m_Emoji, m_Role2.m_c1, enter: m_t0, shake: m_t2, stepBack: m_t4);
            m_Next.Clicked.Set(PlayNext);
            m_Skip.Clicked.Set(EndDialogue);
        }

        internal void Show(DialogueUIParam talk, Action close)
        {
            _talk = talk;
            _close = close;
            // MoveToNextLine adds 1 before it reads, so -1 makes the first PlayNext start at index
            // 0.
            m_CurIdx = -1;
            Clear();
            PlayNext();
        }

        private void PlayNext()
        {
            if (MoveToNextLine() is not { } line)
            {
                EndDialogue();
                return;
            }

            m_Next.IgnoreClicks(GuideTalk.MinTextSeconds);
            (string picture, string name) = GuideTalk.FindSpeaker(line.HeroID, line.HeroExpression) ?? ("", "");
            bool isLeft = line.AppearanceType == (int)GuideDialogueAppearanceType.Left;
            Speaker speaker = isLeft ? _leftSpeaker : _rightSpeaker;

            // Must be read before _currentSpeaker is replaced below. On the first line
            // _currentSpeaker is null, so this is false and nobody steps back.
            bool wasSpeaking = _currentSpeaker == speaker;
            if (!wasSpeaking) _currentSpeaker?.StepBack();
            speaker.Speak(line, PathUtil.GetCommonIconURL(picture), wasSpeaking);
            _currentSpeaker = speaker;

            AddMessage(isLeft ? Left : Right, name, Localize(line.TalkText));
            GuideTalk.PlayVoice(line.AudioID);
        }

        /// <summary>
        /// Returns the next line of the dialogue, or null after the last one. Lines that don't exist are skipped.
        /// </summary>
        private GuideStoryTalkConfig? MoveToNextLine()
        {
            // With the IDs 11, 12 and 13 and no entry for 12, the second call logs 12, goes on to
            // index 2 and returns the line of 13. Without a config table, each ID is logged and
            // the result is null, which ends the dialogue.
            for (m_CurIdx++; m_CurIdx < _talk.m_DialogueIds.Count; m_CurIdx++)
            {
                int id = _talk.m_DialogueIds[m_CurIdx];
                GuideStoryTalkConfig? line = ConfigDataMgr.Instance.GuideStoryTalkConfigs.Value?[id];
                if (line != null) return line;
                Debug.LogError($"-- guide UI_PlotDialogue have no key {id}");
            }
            return null;
        }

        /// <summary>Adds a speech bubble above the earlier ones.</summary>
        private void AddMessage(string layout, string name, string text)
        {
            Node bubble = m_MessageBox.m_MessageBox.AddItem(layout);
            m_MessageBox.m_MessageBox.SetIndex(bubble, 0);
            ((Text)bubble.Child("Name")!).Text = name;
            ((Text)bubble.Child("Text")!).Text = text;
        }

        private void EndDialogue()
        {
            // Clear leaves _talk and _close alone, so both can still be used here. The callback
            // runs after the closing, so that a screen it opens isn't closed by this call.
            Clear();
            _close();
            _talk.m_CB?.Invoke();
        }

        private void Clear()
        {
            _currentSpeaker = null;
            _leftSpeaker.Clear();
            _rightSpeaker.Clear();
            m_MessageBox.m_MessageBox.RemoveAllItems();
        }

        /// <summary>One of the two characters. Each of them steps back while the other one is speaking.</summary>
        private sealed class Speaker(
            Component role, Loader figure, Loader emoji, Controller c1, Transition enter, Transition shake, Transition stepBack)
        {
            private const double MoodSeconds = 0.2;
            private const int BackIndex = 2, FrontIndex = 3;

            /// <summary>
            /// The hero last shown on this side, or -1 after Clear, so that a hero's first line in
            /// a dialogue plays the entrance.
            /// </summary>
            private int _heroId = -1, _mood;

            public void Clear()
            {
                _heroId = -1;
                SetMood(0);
                role.Visible = false;
            }

            public void StepBack()
            {
                // With the mood at 0, a ShowMood that still follows from enter or shake returns
                // without showing an emoji.
                SetMood(0);
                c1.SelectedPage = "stepped back";
                role.Parent!.SetIndex(role, BackIndex);
                enter.Stop();
                shake.Stop();
                stepBack.Play();
            }

            /// <summary>
            /// Chooses the animation from who stood here and who spoke last. If hero 5 speaks twice
            /// on the left, then hero 7 on the right and hero 5 again, hero 5 first enters, then
            /// shakes if IfHeroShake is 1, and finally returns by playing stepBack backwards. The
            /// mood is stored at once, but its emoji waits for the animation.
            /// </summary>
            public void Speak(GuideStoryTalkConfig line, string picture, bool wasSpeaking)
            {
                // Compare before _heroId is overwritten, or no hero would count as new and play
                // the entrance.
                bool isNew = _heroId != line.HeroID;
                bool isMirrored = line.IfReversal == 1;
                _heroId = line.HeroID;
                SetMood(line.HeroExpression);
                role.Visible = true;
                role.Parent!.SetIndex(role, FrontIndex);
                c1.SelectedPage = "in front";
                figure.Url = picture;
                figure.ScaleX = isMirrored ? -1 : 1;

                if (isNew)
                {
                    // The character who was here before may have stepped back.
                    stepBack.Stop();
                    stepBack.JumpTo(0);
                    enter.Play(ShowMood);
                }
                else if (wasSpeaking)
                {
                    ShakeAndShowMood();
                }
                else
                {
                    // This character stepped back while the other one was speaking.
                    stepBack.PlayReverse(ShakeAndShowMood);
                }

                void ShakeAndShowMood()
                {
                    if (line.IfHeroShake == 1)
                        shake.Play(ShowMood);
                    else
                        ShowMood();
                }
            }

            private void SetMood(int mood)
            {
                _mood = mood;
                emoji.Url = "";
            }

            /// <summary>Shows the character's mood as an emoji. Called after the character's animation.</summary>
            private void ShowMood()
            {
                if (_mood == 0) return;
                emoji.Url = $"ui://Chat/Emoji{_mood}";
                emoji.SetScale(0.5f, 0.5f);
                emoji.ScaleTo(1, MoodSeconds).Ease(Ease.OutBack);
            }
        }
    }
}
