import type { DependencyMetadata } from '../metadata/DependencyMetadata';
import type { JsonRecord } from '../serialization/json';
import type { PackageTarget } from './ExportOptions';
import { escapeHtml, type GameExport } from './GameExport';
import type { GameFolder } from './GameFolder';

interface Package {
  /** Where the game is in the exported folder, with a slash in front. */
  readonly gameFolder: string;
  /** The page of the runtime with which the game starts. */
  readonly page: string;
  /** Adds the files that the packaging tools need. */
  finish(game: GameExport, folder: GameFolder): void;
}

const licence = 'LICENSE.Varnoth.txt';

export const packages: Readonly<Record<PackageTarget | 'web', Package>> = {
  web: {
    gameFolder: '',
    page: 'index.html',
    finish: (game) => {
      game.folder.write(licence, game.readTemplate(`Electron/${licence}`));
    },
  },
  electron: {
    gameFolder: '',
    page: 'index.html',
    finish: (game, folder) => {
      const { windowWidth: width, windowHeight: height, packageName } = game.project.settings;
      // The tool makes the smaller ones.
      const icon = findIcons(game, 'desktop').at(-1);
      const iconPath = icon && game.copyImage(icon.resourceName, folder, 'buildResources/icon');
      const template = readPackage(game, 'Electron/package.json');
      const dependencies = versionsOf(findDependencies(game, 'npm').map(assertOfRegistry));
      folder.write(
        'package.json',
        writePackage(game, template, {
          window: { width, height },
          // Its maker tries it with two players on one computer.
          ...(game.uses('Multiplayer') && { mayRunTwice: true }),
          build: {
            ...(template['build'] as JsonRecord),
            appId: packageName,
            ...(iconPath && { icon: iconPath }),
          },
          dependencies,
        }),
      );
      const steamScripts = 'steamworks.js' in dependencies ? ['steam.js', 'steamPreload.js'] : [];
      for (const file of ['main.js', licence, ...steamScripts])
        folder.write(file, game.readTemplate(`Electron/${file}`));
    },
  },
  cordova: {
    gameFolder: '/www',
    page: 'Cordova/www/index.html',
    finish: (game, folder) => {
      const plugins = findDependencies(game, 'cordova');
      const template = readPackage(game, 'Cordova/package.json');
      folder.write(
        'package.json',
        writePackage(game, template, {
          dependencies: versionsOf(plugins),
          cordova: {
            ...(template['cordova'] as JsonRecord),
            plugins: Object.fromEntries(plugins.map((plugin) => [plugin.exportName, settingsOf(plugin)])),
          },
        }),
      );
      folder.write('config.xml', writeCordovaSettings(game, folder));
      game.folder.write(licence, game.readTemplate(`Cordova/www/${licence}`));
    },
  },
  facebookInstantGames: {
    gameFolder: '',
    page: 'FacebookInstantGames/index.html',
    finish: (game, folder) => {
      const settings = readPackage(game, 'FacebookInstantGames/fbapp-config.json');
      const games = settings['instant_games'] as JsonRecord;
      const orientation = game.project.settings.orientation === 'portrait' ? 'PORTRAIT' : 'LANDSCAPE';
      folder.write('fbapp-config.json', toText({ ...settings, instant_games: { ...games, orientation } }));
      folder.write(licence, game.readTemplate(`Electron/${licence}`));
    },
  },
};

// --- Package manifests

const readPackage = (game: GameExport, template: string) =>
  JSON.parse(game.readTemplate(template)) as JsonRecord;
const toText = (data: JsonRecord): string => `${JSON.stringify(data, null, 2)}\n`;

function writePackage({ project }: GameExport, template: JsonRecord, more: JsonRecord): string {
  const { name, version, description, author, packageName } = project.settings;
  return toText({
    ...template,
    // The last part of `com.example.game` is a name that the tools accept.
    name: packageName.split('.').at(-1)?.toLowerCase() || 'game',
    [template['displayName'] === undefined ? 'productName' : 'displayName']: name,
    version,
    description,
    author,
    ...more,
  });
}

/** The dependencies of the game's extensions. */
const findDependencies = (game: GameExport, type: string): DependencyMetadata[] =>
  (game.parts?.getExtensions() ?? []).flatMap(({ dependencies }) =>
    dependencies.items.filter(({ dependencyType, exportName }) => dependencyType === type && exportName),
  );

const packageName = /^(?:@[\w~-][\w.~-]*\/)?[a-z\d~-][\w.~-]*$/i;
/** A range of versions, or a tag like "latest". Nothing that names a file, an address or another package fits. */
const packageVersion = /^(?!.*\.t(?:gz|ar)\b)(?:[a-z][a-z\d-]*|[\s<>=~^v]*[\dx*][\w.+*\s<>=~^|-]*)?$/i;

/** From elsewhere, anything could call itself by the name of a package that the desktop game trusts. */
function assertOfRegistry(dependency: DependencyMetadata): DependencyMetadata {
  const { exportName, version } = dependency;
  if (packageName.test(exportName) && packageVersion.test(version)) return dependency;
  throw new Error(
    `An extension depends on "${exportName}" in the version "${version}". Desktop games can only use packages of the npm registry, with a version like "1.2.0" or "^1.2.0".`,
  );
}
const versionsOf = (dependencies: readonly DependencyMetadata[]): JsonRecord =>
  Object.fromEntries(dependencies.map(({ exportName, version }) => [exportName, version || '*']));
const settingsOf = (dependency: DependencyMetadata): JsonRecord =>
  Object.fromEntries(
    dependency.getExtraSettingNames().map((name) => [name, dependency.getExtraSetting(name)]),
  );

// --- Cordova

function writeCordovaSettings(game: GameExport, folder: GameFolder): string {
  const { name, version, description, author, packageName, orientation } = game.project.settings;
  const values: Record<string, string> = {
    GAME_PACKAGE_NAME: packageName,
    GAME_VERSION: version,
    GAME_NAME: name,
    GAME_DESCRIPTION: description,
    GAME_AUTHOR: author,
    GAME_ORIENTATION: orientation,
  };
  const splashScreen = game.project.platformSpecificAssets.get('android', 'windowSplashScreenAnimatedIcon');
  const hasSplashScreen = hasFile(game, splashScreen);
  const splashScreenPath =
    hasSplashScreen && game.copyImage(splashScreen, folder, 'res/android/splash-screen');
  const splashScreenTag = `<preference name="AndroidWindowSplashScreenAnimatedIcon" value="${splashScreenPath}" />`;
  const tags: Record<string, string[]> = {
    ANDROID_ICONS: [...addIcons(game, folder, 'android'), ...(hasSplashScreen ? [splashScreenTag] : [])],
    IOS_ICONS: addIcons(game, folder, 'ios'),
  };
  return game
    .readTemplate('Cordova/config.xml')
    .replace(/GAME_[A-Z_]+/g, (key) => escapeHtml(values[key] ?? key))
    .replace(/^( *)<!--(\w+)-->\n/gm, (_, indentation: string, place: string) =>
      (tags[place] ?? []).map((tag) => `${indentation}${tag}\n`).join(''),
    );
}

/** Copies the icons, and returns the tags that name them. */
const addIcons = (game: GameExport, folder: GameFolder, platform: string): string[] =>
  findIcons(game, platform).map(({ size, resourceName }) => {
    const path = game.copyImage(resourceName, folder, `res/${platform}/icon-${size}`);
    return `<icon src="${path}" width="${size}" height="${size}" />`;
  });

/** The resource may have been removed since it was chosen. */
const hasFile = ({ project }: GameExport, resourceName: string): boolean =>
  !!project.resources.findResource(resourceName)?.file;

/** From the smallest to the largest. */
const findIcons = (game: GameExport, platform: string): { size: number; resourceName: string }[] =>
  [...game.project.platformSpecificAssets.resourceNames]
    .flatMap(([key, resourceName]) => {
      const size = key.startsWith(`${platform}-icon-`) ? Number(key.split('-').at(-1)) : 0;
      return size > 0 && hasFile(game, resourceName) ? [{ size, resourceName }] : [];
    })
    .sort((one, other) => one.size - other.size);
