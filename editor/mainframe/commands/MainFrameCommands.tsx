import { defineCommands } from '@editor/commands/Command';
import { useCommands } from '@editor/commands/useCommands';
import {
  type LiveMcpServer,
  LiveMcpServerContext,
} from '@editor/editor-functions/liveServer/LiveMcpServerContext';
import { useImportExtension } from '@editor/extensions/install/useInstallExtension';
import { msg } from '@foundation/i18n';
import { useContext } from 'react';
import { onExtensionInstalled, onWillInstallExtension } from '../projectItems/installedExtensions';
import type { Frame } from '../state/Frame';
import { useMainFrame } from '../state/MainFrameContext';
import { frameCommands } from './frameCommands';

export const agentCommands = defineCommands<LiveMcpServer>('GENERAL')({
  CONNECT_AI_AGENT: {
    displayText: msg('Connect an AI agent'),
    isEnabled: ({ isSupported }) => isSupported,
    handler: (server) => server.openSetupDialog(),
  },
});

interface ImportContext {
  frame: Frame;
  importExtension: ReturnType<typeof useImportExtension>;
}

const importCommands = defineCommands<ImportContext>('PROJECT')({
  IMPORT_EXTENSION: {
    displayText: msg('Import extension...'),
    noShortcut: true,
    isEnabled: ({ frame }) => !!frame.store.getState().currentProject,
    handler: ({ frame, importExtension }) =>
      importExtension({
        project: frame.store.getState().currentProject!,
        onWillInstallExtension: (names) => onWillInstallExtension(frame, names),
        onExtensionInstalled: (names) => onExtensionInstalled(frame, names),
      }),
  },
});

/** Offers the commands that work in every window. */
export function MainFrameCommands() {
  const { frame } = useMainFrame();
  useCommands(frameCommands, frame);
  useCommands(importCommands, { frame, importExtension: useImportExtension() });
  useCommands(agentCommands, useContext(LiveMcpServerContext));
  return null;
}
