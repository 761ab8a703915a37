using System.Numerics;

namespace VelkGame;

/// <summary>Makes things move in their own way: cloth in the wind, boats on the waves, fire.</summary>
public static class CityLife
{
    public static CityThing Make(CityPlan.Prop prop) => prop.Kind switch
    {
        "banner" or "banner-red" => new Swaying(prop, 0.05f, 1.7f),
        "birch" or "reeds" => new Swaying(prop, 0.02f, 1.1f),
        "rowboat" or "longship" or "serpent" or "lilies" => new Floating(prop),
        "road-torch" or "beacon" => new Burning(prop),
        _ => new CityThing(prop.Kind, prop.X, prop.Z, prop.Scale),
    };

    private static float Phase(CityPlan.Prop prop) => prop.X * 0.13f + prop.Z * 0.07f;

    private sealed class Swaying(CityPlan.Prop prop, float reach, float speed) : CityThing(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly float _phase = Phase(prop);

        protected override void Live(double time) => Lean = reach * (float)(Math.Sin(time * speed + _phase) + 0.4 * Math.Sin(time * speed * 2.7));
    }

    private sealed class Floating(CityPlan.Prop prop) : CityThing(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly Vector3 _rest = new(prop.X, 0, prop.Z);
        private readonly float _phase = Phase(prop);

        protected override void Live(double time)
        {
            Place = _rest + new Vector3(1.5f * (float)Math.Sin(time * 0.3 + _phase), 0.6f * (float)Math.Sin(time * 1.1 + _phase), 0);
            Lean = 0.03f * (float)Math.Sin(time * 0.8 + _phase);
        }
    }

    private sealed class Burning(CityPlan.Prop prop) : CityThing(prop.Kind, prop.X, prop.Z, prop.Scale)
    {
        private readonly float _phase = Phase(prop);

        protected override void Live(double time) =>
            Look = Look with { Glow = 0.1f + 0.06f * (float)(Math.Sin(time * 9 + _phase) + Math.Sin(time * 13.7 + 2 * _phase)) };
    }
}
