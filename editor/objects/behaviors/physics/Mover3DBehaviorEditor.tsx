import type { vnObject } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import type { BehaviorEditorProps } from '../BehaviorEditorProps';
import { DefaultBehaviorEditor } from '../DefaultBehaviorEditor';

/** The behaviors that walk or drive on the bodies of others. */
const moverTypes = ['Physics3D::PhysicsCharacter3D', 'Physics3D::PhysicsCar3D'];

/** Whether it has a body that doesn't fall itself, which a voxel world never does. */
function canBeFloor(object: vnObject): boolean {
  const behaviors = [...object.behaviors.values()];
  const body = behaviors.find((behavior) => behavior.getTypeName() === 'Physics3D::Physics3DBehavior');
  if (!body || behaviors.some((behavior) => moverTypes.includes(behavior.getTypeName()))) return false;
  return (
    object.getType() === 'Voxel::VoxelWorld' || body.getProperties().get('bodyType').getValue() !== 'Dynamic'
  );
}

/** True without a scene: nothing tells where the object will move. */
function hasFloor(accessor: ProjectScopedContainersAccessor): boolean {
  if (!accessor.getScope().layout) return true;
  let isFound = false;
  accessor.forEachObject((object) => {
    isFound ||= canBeFloor(object);
  });
  return isFound;
}

export function Mover3DBehaviorEditor(props: BehaviorEditorProps) {
  return (
    <ColumnStack noMargin expand>
      {!hasFloor(props.projectScopedContainersAccessor) && (
        <NoticeMessage kind="warning">
          {t(
            'Nothing in this scene can hold this object up: it will fall out of the world. Add the behavior "3D physics engine" to the floor, and choose "Static" as its type. A voxel world needs the behavior, too.',
          )}
        </NoticeMessage>
      )}
      <DefaultBehaviorEditor {...props} />
    </ColumnStack>
  );
}
