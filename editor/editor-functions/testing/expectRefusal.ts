import type { Project } from '@core/library';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { expect, vi } from 'vitest';
import { callTool } from './callTool';

/** The call says `text`, as a failure or a warning, and neither changes the project nor marks it as changed. */
export async function expectRefusal(
  project: Project,
  name: string,
  args: object,
  text: string,
): Promise<void> {
  const before = serializeToJSON(project);
  const onEdit = vi.fn();
  const unsubscribe = subscribeToEdits(onEdit);
  const {
    message,
    warnings = '',
    didModifyProject,
  } = await callTool(project, name, args).finally(unsubscribe);
  expect(`${message}\n${warnings}`).toContain(text);
  expect([didModifyProject, onEdit.mock.calls.length]).toEqual([false, 0]);
  expect(serializeToJSON(project)).toBe(before);
}
