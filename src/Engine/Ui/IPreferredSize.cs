namespace Quorvanta.Engine.Ui;

/// <summary>
/// A component that knows how large its object wants to be, for layouts that ask. Both must be cheap when nothing changed.
/// </summary>
public interface IPreferredSize
{
    float PreferredWidth { get; }

    /// <summary>At the object's present width.</summary>
    float PreferredHeight { get; }
}
