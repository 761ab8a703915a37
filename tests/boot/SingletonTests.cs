/*
 * Three managers append their names to the shared list Destroyed when they are destroyed, which
 * lets the test compare the order of destruction with the order in which they were first used.
 */
namespace VelkGame.Tests;

[Collection("Game")]
public sealed class SingletonTests
{
    private static readonly List<string> Destroyed = [];

    private abstract class Manager<T> : BehaviourSingleton<T> where T : Manager<T>, new()
    {
        public int Frames { get; private set; }

        public override void Destroy()
        {
            Destroyed.Add(typeof(T).Name);
            base.Destroy();
        }

        protected override void Update() => Frames++;
    }

    private sealed class First : Manager<First>;

    private sealed class Second : Manager<Second>;

    private sealed class Last : Manager<Last>
    {
        public override int priority => 10;
    }

    [Fact]
    public void Managers_are_destroyed_by_priority_when_the_game_restarts()
    {
        Destroyed.Clear();
        var app = new HeadlessApp();
        _ = Last.Instance;
        _ = First.Instance;
        Second second = Second.Instance;
        app.Step();

        Singleton.Destroy(false);
        app.Step();
        // The managers were created as Last, First, Second, so they have to go in the opposite
        // order.
        Assert.Equal(["Second", "First", "Last"], Destroyed);
        Assert.Equal(1, second.Frames);
        Assert.NotSame(second, Second.Instance);

        // Closing the app also destroys the managers.
        app.Dispose();
        // The assertion above created a new Second, so its name is added once more at the end.
        Assert.Equal("Second", Destroyed[^1]);
    }
}
