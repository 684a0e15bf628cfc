// @vitest-environment happy-dom
import type { ObjectConfiguration, SpineObjectConfiguration } from '@core/library';
import { dragOverAtlas, loadAtlas } from '@editor/pickers/tileSet/testing/atlas';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { CanvasResourcesLoader, type SpineDataResult } from '@editor/rendering/CanvasResourcesLoader';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type { Model } from '@runtime/drawing/models/readModel';
import { vn } from '@runtime/testing/loadExtensions';
import { fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import type { ComponentType } from 'react';
import { BoxGeometry, Group, Mesh } from 'three';
import { expect, it, vi } from 'vitest';
import { Box3DObjectEditor } from './Box3DObjectEditor';
import { Model3DObjectEditor } from './Model3DObjectEditor';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { SimpleTileMapEditor } from './SimpleTileMapEditor';
import { SpineEditor } from './SpineEditor';
import { PanelSpriteEditor } from './stretchedSpriteEditors';
import { TextObjectEditor } from './TextObjectEditor';

// The editors read vn as a global, so it has to be in place before one of them renders.
vi.stubGlobal('vn', vn);

/**
 * The cast lets three members stand for the whole of the props, so an editor that reads another
 * one gets undefined here.
 */
const resourceManagement = {
  resourceSources: [],
  resourceExternalEditors: [],
  getStorageProvider: () => ({}),
} as unknown as ResourceManagementProps;

/**
 * Renders one editor around a real object of the given type, so the tests check what the object
 * has stored and not only what the fields show. Contexts and props that the editors expect are
 * filled with the least that lets them render.
 */
function show<Configuration extends ObjectConfiguration>(
  Editor: ComponentType<ObjectEditorProps<Configuration>>,
  type: string,
  content: object,
) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const resources = [
    { kind: 'image', name: 'tiles.png', file: `${location.origin}/tiles.png` },
    { kind: 'spine', name: 'hero', file: 'data:,' },
  ];
  // The trip through JSON gives the project its own copy of the content, so edits cannot reach the
  // object that a test later compares with.
  project.load(
    JSON.parse(JSON.stringify({ resources: { resources }, objects: [{ name: 'Object', type, content }] })),
  );
  const object = project.getObjects().getObject('Object');
  const configuration = object.getConfiguration() as Configuration;
  // A spy, so that a test can count how often a rename asks for the events to be refactored.
  const refactorOnApply = vi.fn();
  const { user } = renderWidget(
    <ResourceManagementContext value={resourceManagement}>
      <Editor
        objectConfiguration={configuration}
        object={object}
        objectName="Object"
        project={project}
        layout={null}
        eventsFunctionsExtension={null}
        eventsBasedObject={null}
        projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project })}
        onSizeUpdated={() => {}}
        refactorOnApply={refactorOnApply}
      />
    </ResourceManagementContext>,
  );
  // The content is saved anew on each call, so a test reads the state after its latest action and
  // not a snapshot from the first render.
  return { user, refactorOnApply, configuration, getContent: () => configuration.save()['content'] };
}

it('cuts the atlas of a tile map into tiles, and toggles their hit boxes', () => {
  const { getContent } = show(SimpleTileMapEditor, 'TileMap::SimpleTileMap', {
    atlasImage: 'tiles.png',
    tileSize: 32,
    tilesWithHitBox: '1,40',
  });
  // An atlas of 100 by 64 with tiles of 32 has 3 whole columns, the last 4 pixels being left over,
  // and 2 rows. That makes tiles 0 to 5, so 40 is dropped from the hit boxes and 1 stays.
  loadAtlas(100, 64);
  expect(getContent()).toMatchObject({ columnCount: 3, rowCount: 2, tilesWithHitBox: '1' });
  // The drag spans columns 0 and 1 of rows 0 and 1, which are tiles 0, 1, 3 and 4. Each one is
  // toggled: 1 had a hit box and loses it, the other three gain one.
  dragOverAtlas([5, 5], [40, 40]);
  expect(getContent()).toMatchObject({ tilesWithHitBox: '0,3,4' });

  const type = (value: string) => fireEvent.change(screen.getByLabelText('Tile size'), { target: { value } });
  // A negative size is not stored, and the last valid one stays.
  type('-3');
  expect(getContent()).toMatchObject({ tileSize: 32 });
  // With tiles of 80, one column fits in the width of 100 but no row in the height of 64. No tile
  // is left, so the hit boxes are emptied too.
  type('80');
  expect(getContent()).toMatchObject({ columnCount: 1, rowCount: 0, tilesWithHitBox: '' });
  screen.getByText('The atlas image is smaller than the tile size.');
});

/**
 * Replaces the loader, so that a test decides what the skeleton file holds or why it fails.
 */
const answerWith = (result: object) =>
  vi.spyOn(CanvasResourcesLoader, 'getSpineData').mockResolvedValue(result as SpineDataResult);

it('takes the skins and the animations of a skeleton from its file', async () => {
  const named = (...names: string[]) => names.map((name) => ({ name }));
  answerWith({
    skeletonData: {
      version: '4.1.20',
      skins: named('knight', 'mage'),
      animations: named('walk', 'run', 'jump'),
    },
  });
  const { user, getContent, refactorOnApply } = show<SpineObjectConfiguration>(
    SpineEditor,
    'SpineObject::SpineObject',
    {
      spineResourceName: 'hero',
      skinName: 'gone',
      animations: [{ name: 'run', source: 'walk' }],
    },
  );
  // The button is awaited because the skeleton data arrives through a promise, after the first
  // render.
  const scan = await screen.findByRole('button', { name: 'Scan missing animations' });
  screen.getByText(/exported with Spine 4.1.20/);
  await user.click(scan);
  // The stored skin is not in the file, so the first one, knight, takes its place. The source walk
  // is already in use, so only run and jump are added. The name run is taken by the first
  // animation, which leaves the new one unnamed.
  expect(getContent()).toMatchObject({
    skinName: 'knight',
    animations: [
      { name: 'run', source: 'walk' },
      { name: '', source: 'run' },
      { name: 'jump', source: 'jump' },
    ],
  });

  // Index 1 is the animation that was added without a name.
  const name = screen.getAllByPlaceholderText('Optional animation name')[1]!;
  // Leaving the field commits the name. A duplicate is refused with a message and must not start a
  // refactoring.
  await user.type(name, 'jump{Tab}');
  screen.getByText('The animation name jump is already taken');
  expect(refactorOnApply).not.toHaveBeenCalled();
  // A free name clears the message and asks for exactly one refactoring.
  await user.type(name, 'dash{Tab}');
  expect([screen.queryByText(/already taken/), refactorOnApply.mock.calls.length]).toEqual([null, 1]);

  // By now walk, run and jump are each the source of an animation, so a second scan finds nothing
  // to add.
  await user.click(scan);
  await screen.findByText('No new animation');
});

it('says why a skeleton cannot be loaded, and keeps its animations', async () => {
  answerWith({ loadingErrorReason: 'atlas-resource-loading-error', loadingError: new Error('no pages') });
  const content = { spineResourceName: 'hero', skinName: 'mage', animations: [{ name: 'run' }] };
  const { getContent } = show<SpineObjectConfiguration>(SpineEditor, 'SpineObject::SpineObject', content);
  await screen.findByText('Error while loading the Spine Texture Atlas resource ( no pages ).');
  // With no skeleton to compare against, the skin and the animations must stay as they were
  // stored.
  expect(getContent()).toMatchObject(content);
});

it('writes the style of a text, and 0 for an emptied size', async () => {
  const { user, configuration } = show(TextObjectEditor, 'TextObject::Text', {});
  // An emptied size is stored as 0 and does not fall back to the previous size.
  await user.clear(screen.getByLabelText('Size:'));
  await user.click(screen.getByLabelText('Bold'));
  expect([configuration.getCharacterSize(), configuration.isBold()]).toEqual([0, true]);
});

it('stores the margins of a panel as integers', async () => {
  const { user, configuration } = show(PanelSpriteEditor, 'PanelSpriteObject::PanelSprite', {});
  await user.clear(screen.getByLabelText('Left margin'));
  // The decimals are cut off and not rounded up: 12.5 becomes 12. The untouched right margin stays
  // 0.
  await user.keyboard('12.5');
  await user.tab();
  expect([configuration.getLeftMargin(), configuration.getRightMargin()]).toEqual([12, 0]);
});

it('offers the tile scale of a box once a face is tiled', async () => {
  const { user, getContent } = show(Box3DObjectEditor, 'Scene3D::Cube3DObject', {});
  const tileScale = document.getElementById('cube3d-object-tileScale');
  expect(tileScale).toHaveProperty('disabled', true);
  // Each face has its own Tile checkbox, and the second one belongs to the back face.
  await user.click(screen.getAllByLabelText('Tile')[1]!);
  expect(getContent()).toMatchObject({ backFaceResourceRepeat: true });
  expect(tileScale).toHaveProperty('disabled', false);
});

it('sizes a 3D model from its scaling factor', async () => {
  // The mesh measures 2 by 1 by 1, so a box of 100 on each side limits the scale by the width: 100
  // / 2 = 50.
  const scene = new Group().add(new Mesh(new BoxGeometry(2, 1, 1)));
  vi.spyOn(CanvasResourcesLoader, 'get3DModel').mockResolvedValue({
    scene,
    animations: [],
  } as unknown as Model);
  const { user, configuration } = show(Model3DObjectEditor, 'Scene3D::Model3DObject', {
    width: 100,
    height: 100,
    depth: 100,
    rotationX: 0,
  });
  const getSize = () => [configuration.getWidth(), configuration.getHeight(), configuration.getDepth()];
  const scale = await screen.findByDisplayValue('50');
  await user.click(scale);
  // Passing through the field without typing must not resize the object to the proportions of the
  // model, which would give 100, 50, 50.
  await user.tab();
  expect(getSize()).toEqual([100, 100, 100]);
  // A factor of 10 multiplies the size of the mesh: 2, 1 and 1 become 20, 10 and 10.
  fireEvent.change(scale, { target: { value: '10' } });
  expect(getSize()).toEqual([20, 10, 10]);
});
