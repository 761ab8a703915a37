/*
 * Splits a command at "|" and runs the case whose name and number of parts match exactly,
 * including upper and lower case; text that matches no case does nothing.
 */
namespace VelkGame;

/// <summary>Commands for developers, typed into the tutorial's test panel.</summary>
public static class TestManager
{
    /// <param name="command">A name and its arguments, separated by "|".</param>
    public static void DoTestCode(string command)
    {
        switch (command.Split('|'))
        {
            // "HeroAddEquipment|12|3" calls the model with heroId 12 and slot 3. With
            // "HeroAddEquipment|12|x" the second TryParse fails, so the case doesn't match and
            // nothing happens.
            case ["HeroAddEquipment", var hero, var index]
                when int.TryParse(hero, out int heroId) && int.TryParse(index, out int slot):
                PlayerContext.Instance.developModel.HeroAddEquipment(heroId, slot);
                break;
            case ["UserID"]:
                Debug.LogError("UserID is " + PlayerContext.UserBase.UserID);
                break;
            case ["GuideEnd"]:
                GuideManager.Instance.TestCompleteAllGuide();
                break;
            case ["StartCopy"]:
                UIManager.Instance.Open(ComDef.DailyCopyUITask, push: false);
                break;
            case ["CloseCopy"]:
                UIManager.Instance.CloseUI(ComDef.DailyCopyUITask);
                break;
            case ["CloudOut"]:
                GameSceneMgr.CloudHold();
                GameSceneMgr.CloudOut(null);
                break;
        }
    }
}
