/*
 * Plays a new account: the test feeds the first two heroes experience books until they reach the
 * top level, promotes them, and then expects that exactly two more heroes can be composed. Each
 * request waits for its event, because the next step reads the updated data.
 */
namespace VelkGame.Tests;

/// <summary>Checks that new players own enough to improve their first heroes.</summary>
[Collection("Game")]
public sealed class FirstStepsTests : IDisposable
{
    private readonly PlayerGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void New_player_can_promote_two_heroes_and_get_two_more()
    {
        DevelopModel model = PlayerGame.Player.developModel;
        HeroDevelopData[] heroes = [.. PlayerGame.Roster.GetHeroData().Values];
        Assert.Equal([1], heroes.SelectMany(hero => hero.m_FormationList).Distinct());

        foreach (HeroDevelopData hero in heroes.Take(2))
        {
            while (!hero.AtTopLevel) UseBestBook(hero);
            _game.DoAndWaitFor(DevelopEvents.HeroImproved, () => model.FastHeroUpQuality(hero.m_Uid));
            Assert.Equal(1, hero.m_Quality);
        }
        Assert.Equal(2, PlayerGame.Roster.GetNotOwnedHeroData().Values.Count(hero => hero.m_CanCompose));

        void UseBestBook(HeroDevelopData hero)
        {
            List<ItemBase> books = PlayerGame.Player.GetItemList4Type(ItemBase.ItemType.HeroExpItem);
            // One book is used per call. An empty list gives null here, which ends the test with
            // an exception.
            ItemBase best = books.MaxBy(book => book.Config.HeroExp)!;
            _game.DoAndWaitFor(
                EMDevelopEventType.OnUpdateHero_Exp, () => model.AddHeroExp(hero.m_Uid, new() { [best.InstanceId] = 1 }));
        }
    }
}
