/*
 * Finds methods named Construct by reflection, caches them per type and invokes them on a
 * component with arguments that the app resolves from the parameter types.
 */
using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Quorvanta.Engine.Scenes;

/// <summary>Calls a component's <c>Construct</c> methods, those of its base classes first.</summary>
internal static class Injector
{
    /// <summary>What a published game keeps of every component, although no code calls it by name.</summary>
    internal const DynamicallyAccessedMemberTypes Searched = DynamicallyAccessedMemberTypes.AllMethods;

    /// <summary>
    /// DeclaredOnly leaves inherited methods to the recursion in MethodsOf, so none is listed
    /// twice.
    /// </summary>
    private const BindingFlags OwnMethods =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, MethodInfo[]> MethodsByType = new();

    public static void Inject(Component component, App app)
    {
        foreach (MethodInfo construct in MethodsOf(component.GetType()))
        {
            object[] services = [.. construct.GetParameters().Select(parameter => app.Resolve(parameter.ParameterType))];
            // DoNotWrapExceptions lets an exception from Construct reach the caller as itself, not
            // inside a TargetInvocationException.
            construct.Invoke(component, BindingFlags.DoNotWrapExceptions, null, services, null);
        }
    }

    private static MethodInfo[] MethodsOf([DynamicallyAccessedMembers(Searched)] Type type)
    {
        // Ends the climb through the base types; Component itself contributes no methods.
        if (type == typeof(Component))
            return [];
        if (MethodsByType.TryGetValue(type, out MethodInfo[]? known))
            return known;

        IEnumerable<MethodInfo> own = type.GetMethods(OwnMethods).Where(method => method.Name == "Construct");
        // The cached array holds the whole chain, so a later call needs no recursion.
        return MethodsByType[type] = [.. MethodsOf(type.BaseType!), .. own];
    }
}
