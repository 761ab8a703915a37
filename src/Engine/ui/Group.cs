namespace VelkGame.Engine;

/// <summary>
/// Holds nodes together, so that they show and hide as one without touching their own flags. To names it is as if it weren't
/// there: its members are found like its brothers.
/// </summary>
public class Group : Node
{
}
