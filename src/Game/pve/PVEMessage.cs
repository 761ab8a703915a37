namespace VelkGame;

/// <summary>Sends the requests of the campaign, and puts what the server answers into the <see cref="WorldMap"/>.</summary>
public sealed partial class PVEMessage : Singleton<PVEMessage>;
