namespace VelkGame.Engine;

/// <summary>
/// Shows and hides nodes beside it without touching their own flags. It draws nothing; its members are brothers, not children.
/// </summary>
public sealed class Group : Node
{
    private readonly List<Node> _members = [];

    public IReadOnlyList<Node> Members => _members;

    public void Join(Node member) => _members.Add(member);
}
