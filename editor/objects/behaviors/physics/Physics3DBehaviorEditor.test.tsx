// @vitest-environment happy-dom
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type { Model } from '@runtime/drawing/models/readModel';
import { vn } from '@runtime/testing/loadExtensions';
import { fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { Group, Mesh, PlaneGeometry } from 'three';
import { expect, it, vi } from 'vitest';
import { Mover3DBehaviorEditor } from './Mover3DBehaviorEditor';
import { Physics3DBehaviorEditor } from './Physics3DBehaviorEditor';

// Editor code uses `vn` as a global without importing it, so the instance loaded for tests is put
// there before anything renders.
vi.stubGlobal('vn', vn);
/**
 * The double cast lets an object with just these members pass for the full props.
 */
const resourceManagement = {
  resourceSources: [],
  resourceExternalEditors: [],
  getStorageProvider: () => ({}),
} as unknown as ResourceManagementProps;

/**
 * Renders the editor for a project with a single global object that carries the behavior, and
 * returns a function to read the stored values.
 */
function show(type: string, content = {}) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    layouts: [{ name: 'Scene' }],
    objects: [
      {
        name: 'Object',
        type,
        behaviors: [{ name: 'Physics3D', type: 'Physics3D::Physics3DBehavior', content }],
      },
    ],
  });
  const object = project.getObjects().getObject('Object');
  const behavior = object.getBehavior('Physics3D');
  renderWidget(
    <ResourceManagementContext value={resourceManagement}>
      <Physics3DBehaviorEditor
        behaviors={[behavior]}
        project={project}
        object={object}
        layersContainer={project.getLayoutAt(0).getLayers()}
        projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project })}
        onBehaviorUpdated={() => {}}
      />
    </ResourceManagementContext>,
  );
  // Asks the behavior for its properties at each call, so it sees what the editor has written
  // since the render.
  return (name: string) => behavior.getProperties().get(name).getValue();
}
const makeBody = (name: string, bodyType: string) => ({
  name,
  type: 'Scene3D::Cube3DObject',
  behaviors: [{ name: 'Physics3D', type: 'Physics3D::Physics3DBehavior', content: { bodyType } }],
});
const change = (label: string, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });

// The capsule must be chosen first: it enables the orientation and brings up the radius. The
// density of -1 is stored as 0. The second button of the upper layers stands for bit 4 + 1 = 5,
// worth 32; 49 is 32 + 17, so bits 0 and 4 stay set.
it('shows the fields of the shape, and corrects what is written', () => {
  const read = show('Scene3D::Cube3DObject');
  expect(screen.getByLabelText<HTMLSelectElement>('Shape orientation').disabled).toBe(true);
  change('Shape', 'Capsule');
  change('Shape orientation', 'X');
  change('Radius', '12');
  change('Density', '-1');
  fireEvent.click(document.querySelectorAll('#layersIfDynamicOrKinematic button')[1]!);
  expect(['shapeOrientation', 'shapeDimensionA', 'density', 'layers'].map(read)).toEqual([
    'X',
    '12',
    '0',
    '49',
  ]);
  expect(screen.queryByLabelText('Width')).toBeNull();
});

it('warns of meshes that are heavy, or that have no model', async () => {
  // A grid of 100 by 51 cells with two triangles each makes 10,200, just above the limit of
  // 10,000.
  const scene = new Group().add(new Mesh(new PlaneGeometry(1, 1, 100, 51)));
  // The spy must be in place before the editor renders and asks for the model. The promise is why
  // the first message is awaited below.
  vi.spyOn(CanvasResourcesLoader, 'get3DModel').mockResolvedValue({ scene } as Model);
  show('Scene3D::Cube3DObject', { shape: 'Mesh' });
  await screen.findByText(/The model has 10,?200 triangles/);
  screen.getByText('Mesh shapes are only supported for 3D model objects.');
});

it.each([
  ['nothing', [], true],
  ['a floor without a body', [{ name: 'Floor', type: 'Scene3D::Cube3DObject' }], true],
  ['a crate that falls, too', [makeBody('Crate', 'Dynamic')], true],
  ['a floor', [makeBody('Floor', 'Static')], false],
])('warns of a character that will fall, over %s', (_, objects, isWarned) => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  // The hero's own body is kinematic, so it would count as a floor if objects with a mover
  // behavior weren't left out. The first case, with no other object, depends on that.
  const behaviors = [
    { name: 'Physics3D', type: 'Physics3D::Physics3DBehavior', content: { bodyType: 'Kinematic' } },
    { name: 'Character', type: 'Physics3D::PhysicsCharacter3D' },
  ];
  const hero = { name: 'Hero', type: 'Scene3D::Cube3DObject', behaviors };
  project.load({ layouts: [{ name: 'Scene', objects: [hero, ...objects] }] });
  const layout = project.getLayoutAt(0);
  const object = layout.getObjects().getObject('Hero');
  // The accessor gets the layout as well as the project; without a layout the editor assumes a
  // floor and shows no warning.
  renderWidget(
    <Mover3DBehaviorEditor
      behaviors={[object.getBehavior('Character')]}
      project={project}
      object={object}
      layersContainer={layout.getLayers()}
      projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project, layout })}
      onBehaviorUpdated={() => {}}
    />,
  );
  expect(!!screen.queryByText(/it will fall out of the world/)).toBe(isWarned);
});
