// @vitest-environment happy-dom
import { act, render, screen } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { makeTestEditor } from '../testing/makeTestEditor';
import { SceneEditorContext, useSceneEditor, useThrottledMeasures } from './useSceneEditor';

function Panel() {
  const { measurer, target } = useSceneEditor();
  useThrottledMeasures();
  const instance = target.initialInstances.instances[0]!;
  useLayoutEffect(() => {
    instance.setX(2);
    measurer.invalidate();
  }, [instance, measurer]);
  return instance.getX();
}

test('a panel shows what has changed while it was being rendered', async () => {
  vi.useFakeTimers();
  render(
    <SceneEditorContext value={makeTestEditor([{ x: 1 }]).editor}>
      <Panel />
    </SceneEditorContext>,
  );
  await act(() => vi.runAllTimersAsync());
  expect(screen.queryByText('2')).not.toBeNull();
});
