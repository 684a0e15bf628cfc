import './loadCore';
import type { Instruction, Layout, Project } from '@core/library';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';

/** A scene with a Hero that jumps, a Coin, a group of both, two layers and a few variables. */
export function makeTestScope(): {
  project: Project;
  layout: Layout;
  accessor: ProjectScopedContainersAccessor;
} {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Level', 0);
  layout.getLayers().insertNewLayer('Say "hi"', 1);
  const objects = layout.getObjects();
  const group = objects.getObjectGroups().insertNew('Things', 0);
  for (const [index, name] of ['Hero', 'Coin'].entries()) {
    objects.insertNewObject(project, 'Sprite', name, index);
    group.addObject(name);
  }
  objects.getObject('Hero').addNewBehavior(project, 'PlatformBehavior::PlatformerObjectBehavior', 'Jumper');
  layout.getVariables().insertNew('Score', 0).setValue(0);
  layout.getVariables().insertNew('IsPaused', 1).setBool(false);
  return { project, layout, accessor: new ProjectScopedContainersAccessor({ project, layout }) };
}

export function makeInstruction(type = '', ...parameters: string[]): Instruction {
  const instruction = new vn.Instruction();
  instruction.setType(type);
  for (const [index, value] of parameters.entries()) instruction.setParameter(index, value);
  return instruction;
}
