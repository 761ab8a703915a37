namespace VelkGame;

/// <summary>A message of the server that tells how it went. Without a result it counts as a failure.</summary>
public interface IReply
{
    Common.RESULT result { get; set; }
}
