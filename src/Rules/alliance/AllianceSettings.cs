/*
 * Overwrites an alliance record in place with submitted settings, leaving its ID and name as they
 * were.
 */
using Client;
using Common;

namespace VelkGame;

/// <summary>The settings of an alliance that its leader and officers can change.</summary>
public static class AllianceSettings
{
    public static void Apply(SetAllianceSetup settings, Alliance alliance)
    {
        alliance.allianceMessage = settings.allianceMessage;
        alliance.allianceNotice = settings.allianceNotice;
        alliance.joinType = settings.joinType;
        alliance.joinCup = settings.joinCup;
        alliance.joinLevel = settings.joinLevel;
        alliance.flagBG = settings.flagBG;
        alliance.flagDP = settings.flagDP;
        // SimulatedAlliance translates the texts only while both equal its declaration in one
        // language and this flag matches that language, such as 2 for German.
        alliance.allianceflag = settings.allianceFlag;
    }
}
