namespace VelkGame;

/// <summary>Follows a jump and tells whether the screen that it came from may close.</summary>
/// <param name="arguments">The numbers behind the jump's type; a missing one is 0.</param>
/// <param name="closeUI">The screen it came from, for jumps that close it themselves.</param>
public delegate bool Jump(JumpArguments arguments, string? closeUI);

/// <summary>The numbers of a jump text.</summary>
public readonly struct JumpArguments(int[] fields)
{
    public int this[int index] => index + 1 < fields.Length ? fields[index + 1] : 0;
}

/// <summary>
/// The ways that data can name: "type;argument;argument" opens a screen, moves a map or points at a building.
/// Features register their types when the session begins; those that only open a screen are there from the start.
/// </summary>
public sealed class JumpTable : Singleton<JumpTable>
{
    private readonly Dictionary<int, Jump> _jumps = [];

    public JumpTable() => ScreenJumps.AddTo(this);

    public void Register(int type, Jump jump) => _jumps[type] = jump;

    internal void Follow(string param, string? closeUI)
    {
        int[] fields = [.. param.Split(';').Select(field => int.TryParse(field, out int value) ? value : -1)];
        if (!_jumps.TryGetValue(fields[0], out Jump? jump))
        {
            Debug.LogError("未知的跳转参数===========" + param);
            TipsUtil.OpenNotYet();
        }
        else if (jump(new JumpArguments(fields), closeUI) && closeUI != null)
        {
            UIManager.Instance.CloseUI(closeUI);
        }
    }
}
