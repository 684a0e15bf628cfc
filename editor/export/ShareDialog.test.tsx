// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { ProductConfig } from '@foundation/ProductConfig';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { ShareDialog } from './ShareDialog';

vi.stubGlobal('vn', createCoreLibrary());

// The columns are the case, the services URL, `allExportersRequireOnline` and whether the notice
// is due. In the first case the flag is false, so the notice can come only from the build service
// being there.
it.each([
  ['only online builds do', 'http://localhost:1', false, true],
  ['all exports do', '', true, true],
  ['none does', '', false, false],
])(
  'says without a connection that exports need one: %s',
  (_, servicesUrl, allExportersRequireOnline, isSaid) => {
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    // Set before rendering, since the dialog looks up the build service while it renders.
    ProductConfig.servicesUrl = servicesUrl;
    renderWidget(
      <ShareDialog
        project={new vn.Project()}
        cloudProjectId={null}
        initialTab="publish"
        projectKey="game.json"
        onSaveProject={async () => {}}
        confirmPackaging={async () => true}
        onClose={() => {}}
        automatedExporters={[]}
        manualExporters={[]}
        uploadGame={vi.fn()}
        buildPublicationArchive={vi.fn()}
        allExportersRequireOnline={allExportersRequireOnline}
      />,
    );
    // `queryByText` gives null instead of throwing, so one assertion covers both outcomes.
    expect(screen.queryByText('You must be connected to use online export services.') !== null).toBe(isSaid);
  },
);
