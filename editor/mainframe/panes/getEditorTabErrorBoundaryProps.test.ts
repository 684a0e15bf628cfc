/*
 * Checks that the beginning of a tab's key picks title and scope, with "layout events" kept apart
 * from "layout" and a general fallback.
 */
import { expect, test } from 'vitest';
import { getEditorTabErrorBoundaryProps } from './getEditorTabErrorBoundaryProps';

test.each([
  ['layout events Level 1', 'Events', 'scene-events'],
  ['layout Level 1', 'Scene', 'scene-editor'],
  ['something else', 'Editor', 'editor'],
])('the tab "%s" is called %s', (key, componentTitle, scope) => {
  expect(getEditorTabErrorBoundaryProps(key)).toEqual({ componentTitle, scope });
});
