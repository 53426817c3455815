/*
 * Builds the packs of all languages, checks them and writes them to the folder given as first
 * argument, then prints a report. Writing starts only once every language is built and no rule is
 * broken. The exit code is 2 for wrong usage, 1 for bad data or broken rules and 0 for success.
 */
using System.Globalization;
using Quorvanta.LevelPacks;
using Quorvanta.LevelPacks.Building;
using Quorvanta.LevelPacks.Output;
using Quorvanta.LevelPacks.Vocabulary;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

int sampleSize = 0;
// With a single argument sampleSize stays 0, so no sample is printed.
if (args is not [_] && !(args is [_, "--sample", var size] && int.TryParse(size, out sampleSize)))
{
    Console.Error.WriteLine("Usage: dotnet run -c Release --project tools/LevelPacks -- content/levels [--sample 50]");
    return 2;
}

LanguagePacks[] languages;
try
{
    // The result keeps the order of Language.All, whichever build ends first.
    languages = await Task.WhenAll(Language.All.Select(language => Task.Run(() => LanguagePacks.Build(language))));
}
catch (InvalidDataException e)
{
    Console.Error.WriteLine($"{e.Message} Nothing was written.");
    return 1;
}

if (languages.SelectMany(PackRules.Violations).ToList() is [_, ..] violations)
{
    violations.ForEach(Console.Error.WriteLine);
    Console.Error.WriteLine("Nothing was written.");
    return 1;
}

var folder = new PackFolder(args[0], TimeProvider.System);
folder.WriteChaptersAndNotices();
Array.ForEach(languages, folder.Write);

foreach (string line in Report.Table(languages).Concat(languages.SelectMany(packs => Report.Sample(packs, sampleSize))))
    Console.WriteLine(line);
return 0;
