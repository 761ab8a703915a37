using System.Numerics;
using UIPrefab;

namespace VelkGame
{
    /// <summary>The scrolling map of the Daily Trials, with a gate for each open trial.</summary>
    public sealed class TrialsMap : MapScene
    {
        private readonly Node _gateLayer = new();
        private readonly Action<DailyCopyData2> _onEnter;

        /// <summary>Whether the player has entered a trial, which hides the gates.</summary>
        private bool _isInside;

        /// <param name="onEnter">Called when the player taps the gate of a trial.</param>
        public TrialsMap(Action<DailyCopyData2> onEnter) : base(MapPlan.Load("trials-plan"))
        {
            _onEnter = onEnter;
            Camera.Add(_gateLayer);
        }

        private static List<DailyCopyData2> Trials => PlayerContext.Instance.DailyCopyMgr.AllDatas;

        private IEnumerable<UI_CopyCell> Gates => _gateLayer.Children.Cast<UI_CopyCell>();

        /// <summary>Updates the gates to match the open trials.</summary>
        public void Refresh()
        {
            DailyCopyData2[] openTrials = [.. Trials.Where(IsShown)];
            UI_CopyCell[] closedGates = [.. Gates.Where(gate => !openTrials.Contains(gate.Trial))];
            foreach (UI_CopyCell gate in closedGates) gate.Dispose();

            for (int i = 0; i < openTrials.Length; i++)
            {
                DailyCopyData2 trial = openTrials[i];
                UI_CopyCell gate = Gates.FirstOrDefault(existing => existing.Trial == trial) ?? CreateGate(trial);
                _gateLayer.SetIndex(gate, i);
                gate.Refresh();
            }
        }

        /// <summary>Whether a trial is open and has a position on the map.</summary>
        private bool IsShown(DailyCopyData2 trial) => trial.IsOpen && trial.pos >= 1 && trial.pos <= Plan.Places.Length;

        public void GoTo(DailyCopyData2 trial)
        {
            SetGatesShown(false);
            Camera.LocateTo(GetPosition(trial));
        }

        public void GoBack()
        {
            SetGatesShown(true);
            Camera.LocateBack();
        }

        protected override void OnUpdate(float seconds)
        {
            foreach (UI_CopyCell gate in Gates)
            {
                gate.MoveTo(Camera.WorldCamera.ToCanvas(GetPosition(gate.Trial)));
                gate.ShowTime();
            }
        }

        private UI_CopyCell CreateGate(DailyCopyData2 trial)
        {
            var gate = UI_CopyCell.CreateInstance();
            gate.Name = $"Gate{trial.m_Config.DungeonType}";
            gate.Trial = trial;
            gate.Clicked.Set(() => _onEnter(trial));
            // While the player is in a trial, the gates are hidden.
            gate.Touchable = !_isInside;
            gate.Alpha = _isInside ? 0 : 1;
            _gateLayer.Add(gate);
            return gate;
        }

        private Vector3 GetPosition(DailyCopyData2 trial)
        {
            float[] position = Plan.Places[trial.pos - 1];
            return new(position[0], 0, position[1]);
        }

        private void SetGatesShown(bool shown)
        {
            _isInside = !shown;
            foreach (UI_CopyCell gate in Gates) gate.SetShown(shown);
        }
    }
}

namespace UIPrefab
{
    /// <summary>The gate of a daily trial on the map.</summary>
    public partial class UI_CopyCell
    {
        private const double FadeSeconds = 0.8;

        /// <summary>Offset from the control's top left corner to the point that marks the gate's position on the map.</summary>
        private static readonly Vector2 AnchorPoint = new(106, 152);

        private Tween? _fade;

        public DailyCopyData2 Trial { get; set; } = null!;

        public void Refresh()
        {
            // The last digit of a dungeon's ID is its difficulty, from 1 to 3.
            int grade = Trial.m_Config.DungeonID % 10;
            m_iconBackground1.Visible = grade == 1;
            m_iconBackground2.Visible = grade == 2;
            m_iconBackground3.Visible = grade == 3;
            m_background1.Visible = grade is 1 or 2;
            m_background2.Visible = grade == 3;
            m_name.Text = StringUtil.Concate(Trial.m_Config.DungeonName, '|');
            m_icon.Icon = Trial.m_Config.DungeonIcon;
        }

        public void MoveTo(Vector2 position) => SetPosition(position.X - AnchorPoint.X, position.Y - AnchorPoint.Y);

        public void SetShown(bool shown)
        {
            Touchable = shown;
            _fade?.Dispose();
            _fade = Tween.To(Alpha, shown ? 1 : 0, FadeSeconds, value => Alpha = value).Ease(Ease.OutQuad).OwnedBy(Scope);
        }

        public void ShowTime()
        {
            m_time.Text = Duration.Clock(Math.Max(Trial.CloseTime - EngineUtil.GetServerTime(), 0));
            m_finishedRoot.Visible = Trial.State == DailyCopyData2.Finished;
        }
    }
}
