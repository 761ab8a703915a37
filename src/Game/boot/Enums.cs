namespace VelkGame;

public enum GameSceneState
{
    GoMain = 0,
    AtMain = 1,
    GoPve = 2,
    AtPve = 3,
    GoFight = 4,
    AtFight = 5,
    GoDailyCopy = 6,
    AtDailyCopy = 7,
}

public enum BgdStatus
{
    Uninited = 0,
    Checking = 1,
    StartBGDL = 2,
    Downloading = 3,
    Downloading_WithUI = 4,
    Finishing = 5,
    ApplyPatch = 6,
    Finished = 7,
    Retry = 8,
    DiskFull = 9,
    Failed = 10,
}
