// @vitest-environment happy-dom
import type { EventsFunctionsExtension } from '@core/library';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { ReportIssueButton } from './ReportIssueButton';

it('asks before it reports what an update may have mended', async () => {
  // The stub keeps a real page from opening and counts the calls. Nothing resets it, so the counts
  // below add up over the whole test.
  const openPage = vi.spyOn(EditorWindow, 'openExternalURL').mockImplementation(() => {});
  // Has to be set before the first render, since the button renders nothing without a forum.
  ProductConfig.communityUrls.forum = 'https://forum.example.org';
  const installed = {
    getOriginName: () => 'varnoth-extension-store',
    getVersion: () => '1.0.0',
  } as EventsFunctionsExtension;
  const { user, rerender } = renderWidget(<ReportIssueButton installed={installed} storeVersion="1.1.0" />);
  const click = async (name: string) => user.click(await screen.findByText(name));
  await click('Report an issue');
  await click('Close');
  expect(openPage).not.toHaveBeenCalled();
  // Waits for the closed dialog to leave the document, so that the next lookup can't hit its
  // remains.
  await vi.waitFor(() => expect(screen.queryByText('Outdated extension')).toBeNull());
  await click('Report an issue');
  await click('Report anyway');
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledTimes(1));
  await vi.waitFor(() => expect(screen.queryByText('Outdated extension')).toBeNull());

  rerender(<ReportIssueButton installed={installed} storeVersion="1.0.0" />);
  await click('Report an issue');
  // Both versions are 1.0.0 now, so the click opens the page without a question: one call from
  // before plus this one.
  expect(openPage).toHaveBeenCalledTimes(2);
});
