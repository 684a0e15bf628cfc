// @vitest-environment happy-dom

import { msg } from '@foundation/i18n';
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { describe, expect, it, vi } from 'vitest';
import { getBlankBundledExampleShortHeader, getBundledExampleShortHeader } from './bundledTemplates';
import { ProjectPreCreationDialog } from './ProjectPreCreationDialog';
import type { StorageProvider } from './StorageProvider';

// Desktop mode makes the dialog compute a default folder and drop the choice to leave a project
// unsaved.
vi.mock('@foundation/optionalRequire', () => ({ isDesktop: true, optionalRequire: () => null }));
// A fixed folder lets the tests write out the expected file path in full.
vi.mock('./projectsFolder', () => ({
  getDefaultProjectsFolder: () => '/games',
  getNewProjectPath: () => '/games/My project',
}));

/**
 * The only place on offer by default, so the dialog starts with it selected and hands this same
 * object back in the setup.
 */
const disk: StorageProvider = {
  internalName: 'LocalFile',
  name: msg('Your computer'),
  createOperations: () => ({}),
  // Joins folder and name: "/games/My project" and "Moon" give "/games/My project/Moon.json".
  getProjectLocation: ({ projectName, newProjectsDefaultFolder }) => ({
    fileIdentifier: `${newProjectsDefaultFolder}/${projectName}.json`,
  }),
  // Its presence is what gets the provider listed in the dialog; returning null draws nothing
  // there.
  renderNewProjectSaveAsLocationChooser: () => null,
};

/**
 * The options are spread last, so they replace the defaults. The returned spies are the default
 * callbacks: a test that passes its own callback has to watch that one instead.
 */
function openDialog(options: Partial<Parameters<typeof ProjectPreCreationDialog>[0]> = {}) {
  const onCreateEmptyProject = vi.fn();
  const onCreateFromExample = vi.fn();
  renderWidget(
    <ProjectPreCreationDialog
      storageProviders={[disk]}
      isProjectOpening={false}
      onCreateEmptyProject={onCreateEmptyProject}
      onCreateFromExample={onCreateFromExample}
      onClose={() => {}}
      {...options}
    />,
  );
  return { onCreateEmptyProject, onCreateFromExample };
}
/**
 * The query throws when no button has this name, so each press also checks that the button is
 * there.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const getNameField = () => screen.getByLabelText<HTMLInputElement>('Project name');

describe('A new project', () => {
  it('that is empty gets a name, a place and a size', () => {
    const { onCreateEmptyProject } = openDialog();
    press('Empty project');
    // Two spaces count as no name. The exact call count further down also proves that this first
    // attempt created nothing.
    fireEvent.change(getNameField(), { target: { value: '  ' } });
    press('Create new game');
    expect(screen.getByText('Please enter a name for your project.')).toBeTruthy();

    fireEvent.change(getNameField(), { target: { value: 'Moon' } });
    fireEvent.click(screen.getByRole('radio', { name: /Custom size/ }));
    const width = screen.getByLabelText('W');
    // Leaving the field corrects what was typed: nothing becomes 800, 0 rises to 1 and 12000 drops
    // to 9999. The last width stays in the field and is the one expected in the setup.
    for (const [typed, kept] of [
      ['', '800'],
      ['0', '1'],
      ['12000', '9999'],
    ]) {
      fireEvent.change(width, { target: { value: typed } });
      fireEvent.blur(width);
      expect((width as HTMLInputElement).value).toBe(kept);
    }
    press('Create new game');
    expect(onCreateEmptyProject).toHaveBeenCalledExactlyOnceWith({
      projectName: 'Moon',
      storageProvider: disk,
      saveAsLocation: { fileIdentifier: '/games/My project/Moon.json' },
      width: 9999,
      height: 600,
      orientation: 'default',
      optimizeForPixelArt: false,
      creationSource: 'default',
    });
  });

  it('made from a template keeps the size of that', () => {
    const { onCreateFromExample } = openDialog();
    fireEvent.click(screen.getByText('Cloud Hopper'));
    press('Create new game');
    // The callback receives the example first and the setup second.
    const [example, setup] = onCreateFromExample.mock.calls[0]!;
    expect(example.slug).toBe('cloud-hopper');
    expect(setup).not.toHaveProperty('width');
  });

  it('can go back to the choice, but not from one that was made outside', () => {
    openDialog();
    press('Empty project');
    press('Back');
    // Finding the template again shows that Back returned to the choice.
    fireEvent.click(screen.getByText('Cloud Hopper'));
    // Unmounts the first dialog, or the queries would search both.
    cleanup();
    openDialog({ example: getBundledExampleShortHeader('cloud-hopper')! });
    expect(screen.queryByRole('button', { name: 'Back' })).toBeNull();
    cleanup();
    openDialog({ example: getBlankBundledExampleShortHeader() });
    expect(screen.getByText('Start a blank 2D game')).toBeTruthy();
  });

  it('is only called pixel art if its template is', () => {
    const cloudHopper = getBundledExampleShortHeader('cloud-hopper')!;
    const relation = 'pixel-art-version' as const;
    // The game itself isn't pixel art, but its link to such a version makes the checkbox appear.
    const game = { ...cloudHopper, linkedExampleShortHeaders: [{ slug: 'meteor-watch', relation }] };
    const { onCreateFromExample } = openDialog({
      renderGames: (_games, onSelect) => (
        <button type="button" onClick={() => onSelect(game)}>
          Remix
        </button>
      ),
    });
    const getBox = () => screen.getByLabelText<HTMLInputElement>('Optimize for Pixel Art');
    press('Empty project');
    // Ticks the box for the empty project only. The game picked afterwards must not inherit that
    // tick.
    fireEvent.click(getBox());
    press('Back');
    press('Remix');
    expect(getBox().checked).toBe(false);
    // Ticking now swaps the game for its linked version, hence the other slug below.
    fireEvent.click(getBox());
    press('Create new game');
    expect(onCreateFromExample.mock.calls[0]![0].slug).toBe('meteor-watch');
  });

  it('needs a place on the desktop, and waits while another one opens', () => {
    // Without a provider the dialog falls back to the empty one, which can't be used on the
    // desktop.
    openDialog({ storageProviders: [] });
    press('Empty project');
    expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Create new game' }).disabled).toBe(true);
    expect(screen.queryByText("Don't save this project now")).toBeNull();
    cleanup();
    openDialog({ isProjectOpening: true });
    expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Empty project' }).disabled).toBe(true);
  });
});
