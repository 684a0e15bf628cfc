import type { Instruction } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';

/** What the instruction editor's dialog and menu have in common. The host mounts one for each instruction. */
export interface InstructionEditorProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** A working copy that the host owns. It is changed in place, and never written into an event here. */
  instruction: Instruction;
  isCondition: boolean;
  isNewInstruction: boolean;
  onSubmit: () => void;
  onCancel: () => void;
}
