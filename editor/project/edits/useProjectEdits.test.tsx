// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { ObjectsContainer, Project } from '@core/library';
import { RevisionsWhileShown } from '@foundation/hooks/useRevision';
import { act, render, screen } from '@testing-library/react';
import { memo, useLayoutEffect, useMemo } from 'react';
import { expect, it, vi } from 'vitest';
import { edit } from './edit';
import { useEditRevision } from './useProjectEdits';

vi.stubGlobal('vn', createCoreLibrary());

const onRender = vi.fn();

const ObjectsList = memo(function ObjectsList({ objects }: { objects: ObjectsContainer; title?: string }) {
  const revision = useEditRevision(['objects']);
  const list = useMemo(() => [...objects.objects], [objects, revision]);
  const text = list.map((object) => object.getName()).join();
  onRender(text);
  return <p>{text}</p>;
});

it('what is hidden renders once for all edits that it missed, when it is shown again', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const objects = project.getObjects();
  const change = (run: () => void) => act(() => edit({ kind: 'objects', place: { project } }, run));
  const add = (name: string) => change(() => void objects.insertNewObject(project, 'Sprite', name, 0));
  const remove = (name: string) => change(() => objects.removeObject(name));
  const makePanel = (isShown: boolean, title?: string) => (
    <RevisionsWhileShown isShown={isShown}>
      <ObjectsList objects={objects} title={title} />
    </RevisionsWhileShown>
  );
  const takeRenders = () => onRender.mock.calls.splice(0).flat();

  const { rerender } = render(makePanel(true));
  add('Crab');
  expect(takeRenders()).toEqual(['', 'Crab']);
  rerender(makePanel(false));
  add('Gull');
  remove('Crab');
  expect(takeRenders()).toEqual([]);
  // Something else renders it: it must not touch what was deleted.
  rerender(makePanel(false, 'Objects'));
  expect(takeRenders()).toEqual(['Gull']);
  remove('Gull');
  add('Star');
  rerender(makePanel(true, 'Objects'));
  expect(takeRenders()).toEqual(['Star']);
  expect(screen.getByText('Star')).toBeTruthy();
  rerender(makePanel(false, 'Objects'));
  rerender(makePanel(true, 'Objects'));
  expect(takeRenders()).toEqual([]);
  add('Wave');
  expect(takeRenders()).toEqual(['Wave,Star']);
});

const AddsObject = ({ project }: { project: Project }) => {
  useLayoutEffect(() => {
    const add = () => void project.getObjects().insertNewObject(project, 'Sprite', 'Crab', 0);
    edit({ kind: 'objects', place: { project } }, add);
  }, [project]);
  return null;
};

it('what was edited while a panel was being rendered is shown', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const { container } = render(
    <>
      <AddsObject project={project} />
      <ObjectsList objects={project.getObjects()} />
    </>,
  );
  expect(container.textContent).toBe('Crab');
});
