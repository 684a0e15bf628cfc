/*
 * Runs the external editors tessel, chirp and parley in a browser and checks what their windows
 * hand back. A typical test opens an editor with an input, acts as a user would, closes the window
 * with a button and inspects the output, which often becomes the input of the next opening. All
 * tests share one site. The shared page shows no editor: it makes images, reads their pixels and
 * decodes sound, so it must be open before makeImage or readImage is called.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type EditorSite, openEditorSite } from '../../../editor/foundation/testing/openEditorPage';
import type { ExternalEditorInput, ExternalEditorOutput } from '../../channels';
import { openExternalEditor } from './testing/openExternalEditor';

let site: EditorSite;
let page: Page;
beforeAll(async () => {
  site = await openEditorSite();
  page = await site.context.newPage();
});
afterAll(() => site.close());

/** An image of one colour, with the type that local files have: text/plain. */
const makeImage = (color: string, width = 4, height = 4): Promise<string> =>
  page.evaluate(
    ([color, width, height]) => {
      const canvas = new OffscreenCanvas(width, height);
      const context = canvas.getContext('2d')!;
      context.fillStyle = color;
      context.fillRect(0, 0, width, height);
      return canvas.convertToBlob().then(
        (blob) =>
          new Promise<string>((resolve) => {
            const reader = new FileReader();
            // Only the declared type is replaced; the bytes are still those of a PNG.
            reader.onload = () => resolve(String(reader.result).replace('image/png', 'text/plain'));
            reader.readAsDataURL(blob);
          }),
      );
    },
    [color, width, height] as const,
  );

/** The size of an image, and its colours at the upper left and the lower right corner. */
const readImage = ({ dataUrl }: { dataUrl: string }): Promise<string> =>
  page.evaluate(async (dataUrl) => {
    const image = await createImageBitmap(await (await fetch(dataUrl)).blob());
    const context = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
    context.drawImage(image, 0, 0);
    const corners = [
      context.getImageData(0, 0, 1, 1),
      context.getImageData(image.width - 1, image.height - 1, 1, 1),
    ];
    // A red image of 4 by 4 gives '4x4 255,0,0,255 255,0,0,255'.
    return `${image.width}x${image.height} ${corners.map(({ data }) => data.join()).join(' ')}`;
  }, dataUrl);

/**
 * Red, green, blue and alpha of one pixel, written as readImage joins them. The last one is full
 * transparency, which an erased or never painted pixel has.
 */
const red = '255,0,0,255';
const green = '0,255,0,255';
const blue = '0,0,255,255';
const white = '255,255,255,255';
const nothing = '0,0,0,0';

test('a new image is drawn: size, pencil, fill and undo', async () => {
  // What a field without a value sends.
  const resources = [{ name: '', dataUrl: '' }];
  const opened = await openExternalEditor(site, 'tessel', { name: 'Hero', resources, singleFrame: true });
  expect(await opened.page.title()).toBe('Varnoth Image Editor (Tessel) - Hero');
  // Neither a name nor content came in, so there is nothing that could be overwritten.
  expect(await opened.page.getByLabel('Save as').isDisabled()).toBe(true);
  const { editor } = opened;
  // No field is clicked first: the typing relies on the width having the focus at the start. The
  // final image is 6 wide, so '5,5' is taken as a decimal number and rounded.
  await opened.page.keyboard.type('5,5');
  await editor.getByLabel('Height').fill('3');
  await opened.page.keyboard.press('Enter');

  await editor.getByLabel('Colour as text').selectText();
  await opened.page.keyboard.type('255, 200, 0');
  await editor.getByRole('button', { name: 'Fill' }).click();
  await editor.getByLabel('Drawing', { exact: true }).click();
  await editor.getByRole('button', { name: 'Eraser' }).click();
  // Erases the upper left pixel of the filled drawing. Undo brings it back and the shortcut after
  // it erases it again, so the expected image is transparent in that corner and keeps the colour
  // in the opposite one.
  await editor.getByLabel('Drawing', { exact: true }).click({ position: { x: 2, y: 2 } });
  await editor.getByRole('button', { name: 'Undo' }).click();
  await opened.page.keyboard.press('Control+Shift+Z');
  await opened.page.getByLabel('Name').fill('Knight');

  const output = await opened.closeWith('Save');
  // A single visible layer is held completely by the image, so nothing is stored beside it.
  expect(output).toMatchObject({ baseNameForNewResources: 'Knight', externalEditorData: {} });
  expect(output?.resources).toHaveLength(1);
  // toEqual ignores keys whose value is undefined, so an originalIndex without a value does no
  // harm here.
  expect(output?.resources[0]).toEqual({ dataUrl: expect.any(String), extension: '.png' });
  expect(await readImage(output!.resources[0]!)).toBe(`6x3 ${nothing} 255,200,0,255`);
});

// Three openings in a row, each fed with the result of the one before: the first stores two
// layers, the second meets removed, moved and added frames, and the third an image that was
// changed elsewhere.
test('layers come back, and follow what happened to the frames in the project', async () => {
  const resources = [
    { name: 'A', localFilePath: 'a.png', dataUrl: await makeImage('#f00') },
    { name: 'B', localFilePath: 'b.png', dataUrl: await makeImage('#0f0', 2, 6) },
    { name: 'C', localFilePath: 'c.png', dataUrl: await makeImage('#00f') },
  ];
  const input: ExternalEditorInput = { name: 'Walk', resources, fps: 8 };
  const first = await openExternalEditor(site, 'tessel', input);
  // The second layer is what makes the editor store its layers beside the images; with one visible
  // layer they would be lost at the next opening.
  await first.editor.getByRole('button', { name: 'Add a layer' }).click();
  // Puts a white pixel on the new layer, in the first frame only.
  await first.editor.getByLabel('Drawing', { exact: true }).click({ position: { x: 2, y: 2 } });
  const saved = (await first.closeWith('Save'))!;
  expect(
    saved.resources.map(({ name, localFilePath, originalIndex }) => [name, localFilePath, originalIndex]),
  ).toEqual([
    ['A', 'a.png', 0],
    ['B', 'b.png', 1],
    ['C', 'c.png', 2],
  ]);
  // The images are 4x4, 2x6 and 4x4, so the frames become 4x6, the largest width and height. No
  // image covers the lower right corner: red and blue end at row 4, green at column 2.
  expect(await Promise.all(saved.resources.map(readImage))).toEqual([
    `4x6 ${white} ${nothing}`,
    `4x6 ${green} ${nothing}`,
    `4x6 ${blue} ${nothing}`,
  ]);

  // Gives a saved image the type that local files have. The stored hashes were made with the PNG
  // type, so hashing must not depend on the type: otherwise these images would count as changed
  // and their layers would be dropped.
  const asLocalFile = ({ name = '', dataUrl }: ExternalEditorOutput['resources'][number]) => ({
    name,
    dataUrl: dataUrl.replace('image/png', 'text/plain'),
  });
  const [savedA, , savedC] = saved.resources.map(asLocalFile);
  const added = { name: 'D', dataUrl: await makeImage('#f00', 4, 6) };
  // B is gone, C and A have changed places and D is new. D matches no stored frame, so its image
  // is placed on the topmost layer.
  const second = await openExternalEditor(site, 'tessel', {
    ...input,
    resources: [savedC!, savedA!, added],
    externalEditorData: saved.externalEditorData,
  });
  expect(await second.editor.getByLabel('Name of the layer').count()).toBe(2);
  // The first entry in the list is the topmost layer, which holds the white pixel of A and the
  // whole image of D.
  await second.editor.getByRole('button', { name: 'Hide the layer' }).first().click();
  const output = (await second.closeWith('Save'))!;
  // originalIndex counts within the input of this opening, not within that of the first one.
  expect(output.resources.map(({ name, originalIndex }) => [name, originalIndex])).toEqual([
    ['C', 0],
    ['A', 1],
    ['D', 2],
  ]);
  // Without the upper layer: D was put there.
  expect(await Promise.all(output.resources.map(readImage))).toEqual([
    `4x6 ${blue} ${nothing}`,
    `4x6 ${red} ${nothing}`,
    `4x6 ${nothing} ${nothing}`,
  ]);

  // Another animation with C has enlarged it meanwhile. The topmost layer is hidden.
  const [, keptA, keptD] = output.resources.map(asLocalFile);
  // C keeps its name but its hash differs, so its stored pictures are given up for the new image.
  // That image may not land on a hidden layer, which is why a third layer is added, and the
  // drawing widens from 4 to 8.
  const third = await openExternalEditor(site, 'tessel', {
    ...input,
    resources: [{ name: 'C', dataUrl: await makeImage('#0f0', 8, 6) }, keptA!, keptD!],
    externalEditorData: output.externalEditorData,
  });
  expect(await third.editor.getByLabel('Name of the layer').count()).toBe(3);
  // The old frames stay at the upper left when the drawing grows, so A is red there and empty in
  // the added columns. D remains empty because its layer is still hidden.
  expect(await Promise.all((await third.closeWith('Save'))!.resources.map(readImage))).toEqual([
    `8x6 ${green} ${green}`,
    `8x6 ${red} ${nothing}`,
    `8x6 ${nothing} ${nothing}`,
  ]);
});

test('a stored drawing comes back when it is hidden or its images are gone, but not when they were replaced', async () => {
  const resources = [{ name: 'A', dataUrl: await makeImage('#f00') }];
  const first = await openExternalEditor(site, 'tessel', { name: 'Walk', resources });
  // Hiding the only layer makes the saved image transparent. The pixels survive only in the stored
  // data.
  await first.editor.getByRole('button', { name: 'Hide the layer' }).click();
  const { externalEditorData, resources: hidden } = (await first.closeWith('Save'))!;
  expect(await readImage(hidden[0]!)).toBe(`4x4 ${nothing} ${nothing}`);

  const unreadable = [{ name: 'A', dataUrl: '' }];
  const input = { name: 'Walk', resources: unreadable, externalEditorData };
  // An image without content can't be compared, so the frame is found by its name and the stored
  // pictures are kept.
  const second = await openExternalEditor(site, 'tessel', input);
  await second.editor.getByRole('button', { name: 'Show the layer' }).click();
  const output = (await second.closeWith('Save'))!;
  expect(output.resources[0]?.name).toBe('A');
  expect(await readImage(output.resources[0]!)).toBe(`4x4 ${red} ${red}`);

  const replaced = [{ name: 'A', dataUrl: await makeImage('#00f', 2, 3) }];
  // The same stored data meets a readable image with another hash. No frame is left of the
  // drawing, so the image is opened as it is, with its own size of 2x3.
  const third = await openExternalEditor(site, 'tessel', { ...input, resources: replaced });
  expect(await readImage((await third.closeWith('Save'))!.resources[0]!)).toBe(`2x3 ${blue} ${blue}`);
});

test('a sound starts as a coin, can be heard, and reopens from its stored parameters', async () => {
  const first = await openExternalEditor(site, 'chirp', { name: 'Boom', resources: [] });
  await first.editor.getByRole('button', { name: 'Explosion' }).click();
  await first.editor.getByRole('button', { name: 'Play' }).click();
  const saved = (await first.closeWith('Save'))!;
  expect(saved.resources).toEqual([{ dataUrl: expect.any(String), extension: '.wav' }]);
  const seconds = await page.evaluate(async (dataUrl) => {
    const content = await (await fetch(dataUrl)).arrayBuffer();
    // An offline context decodes without playing anything; its own length of one sample doesn't
    // limit the decoded sound.
    return (await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(content)).duration;
  }, saved.resources[0]!.dataUrl);
  expect(seconds).toBeGreaterThan(0.5);

  const { dataUrl } = saved.resources[0]!;
  const resources = [
    { name: 'Boom', dataUrl: dataUrl.replace('audio/wav', 'text/plain'), localFilePath: 'boom.wav' },
  ];
  const { externalEditorData } = saved;
  // The type differs from the saved one, but the hash still has to match, or the sound would be
  // treated as replaced and saved as a new one.
  const second = await openExternalEditor(site, 'chirp', { name: 'Boom', resources, externalEditorData });
  // Equality includes the audio itself, so the same parameters must synthesize the same bytes.
  // Name and path are added because the existing file is now overwritten.
  expect(await second.closeWith('Save')).toEqual({
    ...saved,
    resources: [{ ...saved.resources[0], name: 'Boom', localFilePath: 'boom.wav' }],
  });

  // A recording, and a file that was replaced since.
  const recording = [{ name: 'Boom', dataUrl: 'data:audio/wav;base64,AAAA', localFilePath: 'boom.wav' }];
  // Without stored data there are no parameters to restore; with it, the hash belongs to another
  // sound. Both must end in a new file, which shows in the missing name.
  for (const stored of [undefined, externalEditorData]) {
    const input = { name: 'Boom', resources: recording, externalEditorData: stored };
    const opened = await openExternalEditor(site, 'chirp', input);
    expect((await opened.closeWith('Save'))?.resources[0]).not.toHaveProperty('name');
  }
});

test('a window with changes asks before it closes, unless they are saved', async () => {
  const asked: string[] = [];
  const open = async () => {
    const opened = await openExternalEditor(site, 'chirp', { name: 'Boom', resources: [] });
    opened.page.on('dialog', (dialog) => {
      asked.push(dialog.type());
      void dialog.accept();
    });
    // This change is what makes the window ask; an untouched one would prove nothing.
    await opened.editor.getByRole('button', { name: 'Explosion' }).click();
    return opened;
  };
  await (await open()).closeWith('Save');
  expect(asked).toEqual([]);
  expect(await (await open()).closeWith('Cancel')).toBeNull();
  expect(asked).toEqual(['beforeunload']);
  const { page } = await open();
  // With runBeforeUnload the call doesn't wait until the page has closed, so the second question
  // is awaited by polling.
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => asked).toHaveLength(2);
});

/**
 * Decodes the bytes as UTF-8, which keeps accents and emoji intact. Base64 contains no comma, so
 * the split yields exactly the head and the content.
 */
const readDialogue = (output: ExternalEditorOutput | null) => {
  const [head, content = ''] = output!.resources[0]!.dataUrl.split(',');
  expect(head).toBe('data:application/json;base64');
  return JSON.parse(Buffer.from(content, 'base64').toString('utf8'));
};

test('a dialogue is written, connected and edited again', async () => {
  const first = await openExternalEditor(site, 'parley', { name: 'Innkeeper', resources: [] });
  const start = first.editor.getByRole('article', { name: 'Start' });
  await start.getByLabel('Text').fill('Où vas-tu ?');
  await start.getByRole('button', { name: 'Answer', exact: true }).click();
  await start.getByRole('textbox', { name: 'Answer' }).fill('🐉');
  const port = (await start.locator('.port').boundingBox())!;
  await first.page.mouse.move(port.x + 8, port.y + 8);
  await first.page.mouse.down();
  // Dragging from the port of the answer to an empty place creates a node that the answer leads
  // to. The steps produce moves in between, as a real drag does.
  await first.page.mouse.move(port.x + 100, port.y, { steps: 3 });
  await first.page.mouse.up();
  // The two spaces are deliberate input: the saved title and the links keep both, while the
  // accessible name is matched with a single one.
  await first.editor.getByRole('article', { name: 'Node' }).getByLabel('Title').fill('Old  dragon');
  // The first click after typing counts.
  const dragon = first.editor.getByRole('article', { name: 'Old dragon' });
  await dragon.getByRole('button', { name: 'Answer' }).click();
  // The third option is the dragon itself, so its answer leads back to its own node.
  await dragon.getByLabel('Leads to').selectOption({ index: 2 });
  const saved = (await first.closeWith('Save'))!;
  expect(saved.externalEditorData).toBeNull();
  expect(readDialogue(saved).nodes).toMatchObject([
    { title: 'Start', text: 'Où vas-tu ?', choices: [{ text: '🐉', next: 'Old  dragon' }] },
    { title: 'Old  dragon', choices: [{ text: '', next: 'Old  dragon' }] },
  ]);

  const resources = [{ name: 'Innkeeper', dataUrl: saved.resources[0]!.dataUrl }];
  const second = await openExternalEditor(site, 'parley', { name: 'Innkeeper', resources });
  // The button is added after the resource has been loaded, so waiting for it keeps the save from
  // coming too early.
  await second.editor.getByRole('button', { name: 'Apply' }).waitFor();
  const output = await second.closeWith('Save');
  expect(output?.resources[0]?.name).toBe('Innkeeper');
  expect(readDialogue(output)).toEqual(readDialogue(saved));
});

test('a dialogue can be written without a mouse', async () => {
  const opened = await openExternalEditor(site, 'parley', { name: 'Innkeeper', resources: [] });
  const { editor, page } = opened;
  for (let node = 0; node < 2; node++)
    await editor.getByRole('button', { name: 'Node', exact: true }).press('Enter');
  const start = editor.getByRole('article', { name: 'Start' });
  await start.getByRole('button', { name: 'Answer', exact: true }).press('Enter');
  await start.getByRole('textbox', { name: 'Answer' }).focus();
  // Two tabs lead from the text of the answer to the choice of its target, where typing a title
  // selects the option.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.type('Node 2');
  await editor.getByRole('article', { name: 'Node 2' }).getByLabel('Title').focus();
  await page.keyboard.press('Control+A');
  // Renaming a node must carry the answers that lead to it along: the link to 'Node 2' is expected
  // as 'Dragon'.
  await page.keyboard.type('Dragon');
  const output = await opened.closeWith('Control+S');
  expect(readDialogue(output).nodes[0].choices).toEqual([{ text: '', next: 'Dragon' }]);
});

test('the wheel zooms a drawing and not the page around it', async () => {
  const { editor, page } = await openExternalEditor(site, 'tessel', { name: 'Hero', resources: [] });
  await page.keyboard.press('Enter');
  const drawing = editor.locator('.drawing');
  const width = (await drawing.boundingBox())!.width;
  // dispatchEvent returns false when a listener has called preventDefault, which is what keeps the
  // browser from zooming the page.
  const reachesBrowser = await drawing.evaluate((element) =>
    element.dispatchEvent(
      new WheelEvent('wheel', { deltaY: 1, ctrlKey: true, bubbles: true, cancelable: true }),
    ),
  );
  expect(reachesBrowser).toBe(false);
  await expect.poll(async () => (await drawing.boundingBox())!.width).toBeLessThan(width);
  await page.close();
});

test('a damaged dialogue is not overwritten, and nothing comes back from a cancelled window', async () => {
  const resources = [{ name: 'Innkeeper', dataUrl: 'data:text/plain;base64,e30=' }];
  // The content can't be loaded as a dialogue, so the page proposes a new file instead of the
  // existing one.
  const opened = await openExternalEditor(site, 'parley', { name: 'Innkeeper', resources });
  expect(await opened.page.getByLabel('Save as').inputValue()).toBe('new');
  expect(await opened.closeWith('Cancel')).toBeNull();
});
