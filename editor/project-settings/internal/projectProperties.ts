/** The working copy of the project properties dialog. It only reaches the project on Apply. */
import type { Project, VectorString } from '@core/library';
import { type IconResourceNames, projectIcons } from '../icons/projectIcons';

/**
 * Copies the settings into a plain object that can be edited without touching the project. The
 * author lists are spread into arrays of their own. `iconResourceNames` holds one name per entry
 * of `projectIcons`, in that order, and the position is the only link between a name and its
 * platform and key.
 */
export const readProjectProperties = (project: Project) => ({
  name: project.getName(),
  description: project.getDescription(),
  authorIds: [...project.getAuthorIds().toJSArray()],
  authorUsernames: [...project.getAuthorUsernames().toJSArray()],
  orientation: project.getOrientation(),
  packageName: project.getPackageName(),
  version: project.getVersion(),
  author: project.getAuthor(),
  gameResolutionWidth: project.getGameResolutionWidth(),
  gameResolutionHeight: project.getGameResolutionHeight(),
  sizeOnStartupMode: project.getSizeOnStartupMode(),
  adaptGameResolutionAtRuntime: project.getAdaptGameResolutionAtRuntime(),
  minFPS: project.getMinimumFPS(),
  maxFPS: project.getMaximumFPS(),
  scaleMode: project.getScaleMode(),
  pixelsRounding: project.getPixelsRounding(),
  antialiasingMode: project.getAntialiasingMode(),
  isAntialisingEnabledOnMobile: project.isAntialisingEnabledOnMobile(),
  isFolderProject: project.isFolderProject(),
  useDeprecatedZeroAsDefaultZOrder: project.getUseDeprecatedZeroAsDefaultZOrder(),
  useDeprecatedZeroAsDefaultStringVariable: project.getUseDeprecatedZeroAsDefaultStringVariable(),
  sceneResourcesPreloading: project.getSceneResourcesPreloading(),
  sceneResourcesUnloading: project.getSceneResourcesUnloading(),
  iconResourceNames: projectIcons.map(({ platform, key }) =>
    project.getPlatformSpecificAssets().get(platform, key),
  ) as IconResourceNames,
});

/**
 * Derived from the reader, so a property added there is known to the whole dialog at once. The
 * writer isn't checked against it: without a matching line there, edits to the new property would
 * be lost on Apply.
 */
export type ProjectProperties = ReturnType<typeof readProjectProperties>;

/**
 * Replaces the content of a vector that belongs to the project, keeping order and duplicates.
 * `texts` mustn't be a live view of the same vector, because `clear` would empty it before the
 * loop.
 */
function refill(vector: VectorString, texts: string[]): void {
  vector.clear();
  for (const text of texts) vector.push_back(text);
}

/**
 * Writes every property, changed or not, and checks none of them, so values have to be validated
 * before this call.
 */
export function writeProjectProperties(project: Project, properties: ProjectProperties): void {
  project.setGameResolutionSize(properties.gameResolutionWidth, properties.gameResolutionHeight);
  project.setAdaptGameResolutionAtRuntime(properties.adaptGameResolutionAtRuntime);
  project.setName(properties.name);
  project.setDescription(properties.description);
  refill(project.getAuthorIds(), properties.authorIds);
  refill(project.getAuthorUsernames(), properties.authorUsernames);
  project.setAuthor(properties.author);
  project.setVersion(properties.version);
  project.setPackageName(properties.packageName);
  project.setOrientation(properties.orientation);
  project.setScaleMode(properties.scaleMode);
  project.setPixelsRounding(properties.pixelsRounding);
  project.setSizeOnStartupMode(properties.sizeOnStartupMode);
  project.setAntialiasingMode(properties.antialiasingMode);
  project.setAntialisingEnabledOnMobile(properties.isAntialisingEnabledOnMobile);
  project.setMinimumFPS(properties.minFPS);
  project.setMaximumFPS(properties.maxFPS);
  project.setFolderProject(properties.isFolderProject);
  project.setUseDeprecatedZeroAsDefaultZOrder(properties.useDeprecatedZeroAsDefaultZOrder);
  project.setUseDeprecatedZeroAsDefaultStringVariable(properties.useDeprecatedZeroAsDefaultStringVariable);
  project.setSceneResourcesPreloading(properties.sceneResourcesPreloading);
  project.setSceneResourcesUnloading(properties.sceneResourcesUnloading);
  // Walks the same list as the reader to match names by position. A missing name is written as an
  // empty text.
  projectIcons.forEach(({ platform, key }, index) => {
    project.getPlatformSpecificAssets().set(platform, key, properties.iconResourceNames[index] ?? '');
  });
}
