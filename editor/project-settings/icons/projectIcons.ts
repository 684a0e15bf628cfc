/** The icons that packaged games need. All are square. */
import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { editResources } from '@editor/resources/resourceEdits';
import { isProjectResourcesUrl } from '@foundation/files/projectResourcesUrls';
import { assertDrawable } from '@foundation/images/assertDrawable';

export type IconPlatform = 'desktop' | 'android' | 'ios';

export interface ProjectIcon {
  platform: IconPlatform;
  /** In the project's platform-specific assets. */
  key: string;
  size: number;
  transparentBorderSize: number;
}

const iconsOf = (platform: IconPlatform, sizes: number[]): ProjectIcon[] =>
  sizes.map((size) => ({ platform, key: `icon-${size}`, size, transparentBorderSize: 0 }));

export const splashScreenIcon: ProjectIcon = {
  platform: 'android',
  key: 'windowSplashScreenAnimatedIcon',
  size: 864,
  transparentBorderSize: 144,
};

export const projectIcons: readonly ProjectIcon[] = [
  ...iconsOf('desktop', [512]),
  splashScreenIcon,
  ...iconsOf('android', [192, 144, 96, 72, 48, 36]),
  ...iconsOf('ios', [1024, 180, 167, 152, 120, 87, 80, 76, 60, 58, 40, 29, 20]),
];

export interface IconStorage {
  /** New files stay "blob:" URLs, which are saved with the project. */
  keepsPageFiles: boolean;
  storeFiles(): Promise<void>;
}

/** The name of each icon's resource, in the order of `projectIcons`. Empty for one that isn't set. */
export type IconResourceNames = readonly string[];

function renderIconFromImage(
  url: string,
  {
    width,
    height,
    transparentBorderSize: border = 0,
  }: { width: number; height: number; transparentBorderSize?: number },
): Promise<string> {
  return new Promise((resolve, reject) => {
    const failToGenerate = () => reject(new Error('An error occurred while generating an icon'));
    const image = new Image();
    image.onerror = () => reject(new Error('An error occurred while loading the input image'));
    image.onload = () => {
      try {
        const canvas = Object.assign(document.createElement('canvas'), { width, height });
        const context = canvas.getContext('2d');
        if (!context) return failToGenerate();
        context.imageSmoothingQuality = 'high';
        context.drawImage(image, border, border, width - 2 * border, height - 2 * border);
        canvas.toBlob((blob) => (blob ? resolve(URL.createObjectURL(blob)) : failToGenerate()), 'image/png');
      } catch {
        failToGenerate();
      }
    };
    image.src = url;
  });
}

/** Scales a picture to every size, and stores the results as resources. */
export async function generateIcons(
  project: Project,
  picture: Blob,
  storage: IconStorage,
): Promise<IconResourceNames> {
  const url = URL.createObjectURL(picture);
  try {
    await assertDrawable(url);
    const urls = await Promise.all(
      projectIcons.map(({ size, transparentBorderSize }) =>
        renderIconFromImage(url, { width: size, height: size, transparentBorderSize }),
      ),
    );
    return await storeIcons(project, urls, storage);
  } finally {
    URL.revokeObjectURL(url);
  }
}

export const generatedIconNames = projectIcons.map(({ platform, key }) => `${platform}-${key}.png`);

/** Icons that were generated before are replaced. When storing fails, the resources are put back as they were. */
export async function storeIcons(
  project: Project,
  urls: readonly string[],
  storage: IconStorage,
): Promise<IconResourceNames> {
  const resources = project.getResourcesManager();
  const names = generatedIconNames;
  // Not at the URLs of a template: a game that was made from one has them until it is saved.
  const hasStoredFile = (name: string) => {
    const file = resources.findResource(name)?.getFile();
    return file !== undefined && (!isURL(file) || isProjectResourcesUrl(file));
  };
  const storedBefore = storage.keepsPageFiles ? [] : names.filter(hasStoredFile);
  const undoSteps = editResources(project, () =>
    names.map((name, index) => {
      const isNew = !resources.hasResource(name);
      if (isNew) {
        const image = new vn.ImageResource();
        image.setName(name);
        resources.addResource(image);
        image.delete();
      }
      const resource = resources.getResource(name);
      const [file, metadata] = [resource.getFile(), resource.getMetadata()];
      resource.setFile(urls[index] ?? '');
      resource.setMetadata(JSON.stringify({ extension: '.png', localFilePath: `./assets/${name}` }));
      return () => {
        if (isNew) return resources.removeResources([name]);
        resource.setFile(file);
        resource.setMetadata(metadata);
      };
    }),
  );
  try {
    await storage.storeFiles();
    // The storage lets the user go on without the files that it couldn't write.
    if (!storedBefore.every(hasStoredFile)) throw new Error('The new icons were not stored.');
    return names;
  } catch (error) {
    for (const undo of undoSteps) undo();
    throw error;
  } finally {
    ResourcesLoader.burstUrlsCacheForResources(project, names);
    editResources(project);
  }
}
