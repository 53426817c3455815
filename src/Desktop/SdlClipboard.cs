using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Quorvanta.Desktop;

internal static unsafe class SdlClipboard
{
    /// <summary>The system asks for the bytes only when somebody pastes, so they are kept until it says it is done with them.</summary>
    public static bool SetPng(byte[] png)
    {
        byte[] pinned = GC.AllocateUninitializedArray<byte>(png.Length, pinned: true);
        png.CopyTo(pinned, 0);
        fixed (byte* type = "image/png"u8)
        {
            byte* types = type;
            return SDL_SetClipboardData(&OnPasted, &OnReplaced, GCHandle.ToIntPtr(GCHandle.Alloc(pinned)), &types, 1);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static nint OnPasted(nint handle, byte* type, nuint* size)
    {
        var png = (byte[])GCHandle.FromIntPtr(handle).Target!;
        *size = (nuint)png.Length;
        return Marshal.UnsafeAddrOfPinnedArrayElement(png, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnReplaced(nint handle) => GCHandle.FromIntPtr(handle).Free();
}
