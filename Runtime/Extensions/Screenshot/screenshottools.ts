import { addGameCompanion, type GamePage, type RuntimeScene, reportError } from '@runtime/engine';

let gamePage: GamePage | undefined;
addGameCompanion((page) => {
  gamePage = page;
});

async function save(path: string): Promise<void> {
  const image = await gamePage?.takePicture();
  if (!image) throw new Error('the screen could not be read');
  // The desktop package serves the game under this scheme, and writes the file.
  if (location.protocol === 'game:') {
    const response = await fetch(`/screenshot?${new URLSearchParams({ path })}`, {
      method: 'PUT',
      body: image,
    });
    if (!response.ok) throw new Error(await response.text());
    return;
  }
  // A page can't choose a folder: the image is downloaded under the file's name.
  const link = document.createElement('a');
  link.href = URL.createObjectURL(image);
  link.download = path.split(/[\\/]/).at(-1)!;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}

export const screenshot = {
  takeScreenshot(_scene: RuntimeScene, savePath: string): void {
    const path = /\.png$/i.test(savePath) ? savePath : `${savePath || 'screenshot'}.png`;
    save(path).catch((error) => reportError(`The screenshot "${path}" could not be saved.`, error));
  },
};
