global using Quorvanta.Backend.Errors;
global using Quorvanta.Backend.Json;
global using Quorvanta.Backend.Platform;
global using static System.FormattableString;
global using JsonMap = System.Collections.Generic.Dictionary<string, object?>;
