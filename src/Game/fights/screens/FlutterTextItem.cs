using VelkGame;

namespace VelkGame
{
    /// <summary>What rises over a fighter now, so that numbers stand beside each other and a word isn't said twice.</summary>
    internal sealed class FlutterMarks
    {
        private static readonly (float X, float Y)[] places = [(0, 0), (112, 0), (-112, 0), (56, -46), (-56, -46)];

        private int _next;

        public HashSet<string> Rising { get; } = [];

        public (float X, float Y) NextPlace() => places[_next++ % places.Length];
    }
}

namespace UIPrefab
{
    /// <summary>A number that rises over a fighter, or a word beside it.</summary>
    public partial class UI_FlutterTextItem
    {
        private const float MarkWidth = 200, MarkHeight = 44, MarkRise = 50, MarkRiseOverMany = 96, BesideNumber = 4;

        /// <summary>Heroes stand side by side, and so do the words over them.</summary>
        private const float HeroMarkWidth = 128;

        /// <summary>Numbers side by side need so much room on both sides.</summary>
        private const float ManyReach = 168;

        /// <summary>Shows what happened to a fighter.</summary>
        internal static void Show(Node layer, IFighterView fighter, DamageData damage)
        {
            (string colour, float scale, string mark) = damage.DamageType switch
            {
                EMDamageType.AddHP or EMDamageType.DrainLife or EMDamageType.Revive => ("green", 1, ""),
                EMDamageType.Rebound => ("yellow", 1, "RETURN"),
                EMDamageType.Crit => ("red", 1.3f, "CRITCAL"),
                EMDamageType.Parry => ("blue", 0.7f, "BLOCK"),
                EMDamageType.Immune => ("yellow", 1, "IMMUNE!"),
                EMDamageType.Shield => ("yellow", 1, "ABSORB!"),
                EMDamageType.Buff => ("yellow", 1f, ""),
                _ => damage.RestrainType switch
                {
                    EMRestrainType.Weak => ("grey", 0.9f, "WEAK"),
                    EMRestrainType.Strong => ("orange", 1.1f, "STRONG!"),
                    _ => ("yellow", 1, ""),
                },
            };
            // Soldiers without a hero only scratch.
            if (damage is { DamageType: EMDamageType.Attack, DamageValue: 1, Attacker: null })
                (colour, mark) = ("grey", "HERO-MISSING");
            (float x, float y) = fighter.FlutterPanel.LocalTo(layer, 0, 0);
            // Many soldiers strike a monster at once, a hero takes one blow after the other.
            bool isOneOfMany = fighter.Fighter is MonsterData;
            // Nothing rises beyond the edges of the screen.
            float reach = isOneOfMany ? ManyReach : MarkWidth / 2;
            x = Math.Clamp(x, reach - layer.X, layer.Width + layer.X - reach);
            bool isSaidOnce = mark is "WEAK" or "STRONG!" or "HERO-MISSING";
            float markY = y - (isOneOfMany ? MarkRiseOverMany : MarkRise);
            // Some of them may be strong and others weak.
            if (isOneOfMany && mark == "WEAK") markY -= MarkHeight;
            float markWidth = isOneOfMany ? MarkWidth : HeroMarkWidth;
            if (mark != "" && (fighter.Marks.Rising.Add(mark) || !isSaidOnce))
                Create(layer, x, markY, 1).Say(mark, markWidth, () => fighter.Marks.Rising.Remove(mark));
            if (damage.DamageType is EMDamageType.Shield or EMDamageType.Immune) return;

            (float besideX, float besideY) = isOneOfMany ? fighter.Marks.NextPlace() : default;
            UI_FlutterTextItem number = Create(layer, x + besideX, y + besideY, scale);
            number.m_text.LookName = $"blow hit-{colour} over-scene";
            number.m_text.PlainText = $"{damage.DamageValue}";
            number.SortingOrder = damage.DamageType == EMDamageType.Crit ? 1 : 0;
            number.m_TextIcon.Visible = damage.DamageType == EMDamageType.Buff && !Effect.IsNone(damage.DamageIconPath);
            number.m_TextIcon.Icon = damage.DamageIconPath;
            number.m_TextIcon.X = (number.Width - number.m_text.TextWidth) / 2 - number.m_TextIcon.Width - BesideNumber;
            number.Rise(() => { });
        }

        private static UI_FlutterTextItem Create(Node layer, float x, float y, float scale)
        {
            UI_FlutterTextItem item = CreateInstance();
            item.SetPosition(x - item.Width / 2, y - item.Height / 2);
            item.SetScale(scale, scale);
            layer.Add(item);
            return item;
        }

        private void Say(string mark, float width, Action said)
        {
            m_text.Visible = false;
            m_Icon.Visible = true;
            m_Icon.Icon = Words.Of(mark);
            Picture word = m_Icon.Picture!;
            float size = Math.Min(width / word.Width, MarkHeight / word.Height);
            m_Icon.SetSize(word.Width * size, word.Height * size);
            m_Icon.SetPosition((Width - m_Icon.Width) / 2, (Height - m_Icon.Height) / 2);
            Rise(said);
        }

        private void Rise(Action gone) => m_rise.Play(() =>
        {
            gone();
            Dispose();
        });
    }
}
