/*
 * Does no work: Update ends at its first step without yielding, and PollUpdate is empty.
 */
using System.Collections;

namespace VelkGame;

public sealed partial class GameLogicMgr
{
    private IEnumerator Update()
    {
        yield break;
    }

    private void PollUpdate()
    {
    }
}
