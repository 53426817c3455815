using System.Collections.Concurrent;
using System.Reflection;

namespace Quorvanta.Engine.Scenes;

/// <summary>Calls a component's <c>Construct</c> methods, those of its base classes first.</summary>
internal static class Injector
{
    private const BindingFlags OwnMethods =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly ConcurrentDictionary<Type, MethodInfo[]> MethodsByType = new();

    public static void Inject(Component component, App app)
    {
        foreach (MethodInfo construct in MethodsOf(component.GetType()))
        {
            object[] services = [.. construct.GetParameters().Select(parameter => app.Resolve(parameter.ParameterType))];
            construct.Invoke(component, BindingFlags.DoNotWrapExceptions, null, services, null);
        }
    }

    private static MethodInfo[] MethodsOf(Type type) => type == typeof(Component) ? [] : MethodsByType.GetOrAdd(type, static found =>
        [.. MethodsOf(found.BaseType!), .. found.GetMember("Construct", MemberTypes.Method, OwnMethods).Cast<MethodInfo>()]);
}
