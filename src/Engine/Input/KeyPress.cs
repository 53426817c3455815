namespace Quorvanta.Engine.Input;

public enum Key { Other, Escape, Enter, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, A, C, V, X }

/// <param name="Command">Control, or the command key where there is one.</param>
public readonly record struct KeyPress(Key Key, bool Shift = false, bool Command = false, bool IsRepeat = false);
