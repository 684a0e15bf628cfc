/*
 * Provides the editor with the operations that declare extensions in the platform and write their
 * code. Refs hold what these operations share between renders: the last queued load, the project
 * whose code is outdated, and the failure of the last load. An edit declares an extension again at
 * once but only marks the code as outdated; `updateCode` then loads the project before a game is
 * written. Exports use `ensureLoadSucceeded`, which does the same and throws if that load failed.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { getExtensions } from '@editor/project/extensions';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { type i18n, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { xxHash32 } from 'js-xxhash';
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { EventsFunctionCodeWriter, MakeEventsFunctionCodeWriter } from './EventsFunctionCodeWriter';
import {
  EventsFunctionsExtensionsContext,
  type EventsFunctionsExtensionsState,
} from './EventsFunctionsExtensionsContext';
import * as loader from './EventsFunctionsExtensionsLoader';
import type { EventsFunctionsExtensionOpener, EventsFunctionsExtensionWriter } from './extensionFiles';

interface EventsFunctionsExtensionsProviderProps {
  i18n: typeof i18n;
  /**
   * With null there is nowhere to write code, so loads and reloads do nothing.
   */
  makeEventsFunctionCodeWriter: (
    hooks: Parameters<MakeEventsFunctionCodeWriter>[0],
  ) => EventsFunctionCodeWriter | null;
  eventsFunctionsExtensionWriter: EventsFunctionsExtensionWriter | null;
  eventsFunctionsExtensionOpener: EventsFunctionsExtensionOpener | null;
  children: ReactNode;
}

const hashSeed = 0xabcd;

/**
 * Also turns whatever was thrown into an `Error`, so that callers can rely on its `message`.
 */
function reportFailure(rawError: unknown): Error {
  showErrorBox({
    message: t(
      "An error has occurred during functions generation. If Varnoth is installed, verify that nothing is preventing Varnoth from writing on disk. If you're running Varnoth online, verify your internet connection and refresh functions from the Project Manager.",
    ),
    rawError,
    errorId: 'events-functions-extensions-load-error',
  });
  return rawError instanceof Error ? rawError : new Error(String(rawError));
}

/** Loads events-based extensions for the whole editor, one load at a time. */
export function EventsFunctionsExtensionsProvider({
  i18n,
  makeEventsFunctionCodeWriter,
  eventsFunctionsExtensionWriter,
  eventsFunctionsExtensionOpener,
  children,
}: EventsFunctionsExtensionsProviderProps) {
  const [error, setError] = useState<Error | null>(null);
  // The operations read this ref, as the state would be that of an older render. A failed
  // declaration after an edit sets only the state; the next load decides whether exports can go
  // on.
  const loadFailure = useRef<Error | null>(null);
  // The last load in the queue, or null when none is waiting or running.
  const pendingLoad = useRef<Promise<void> | null>(null);
  const outdatedProject = useRef<Project | null>(null);
  const includeFileHashs = useLazyValue((): Record<string, number> => ({}));
  const codeWriter = useMemo(
    () =>
      makeEventsFunctionCodeWriter({
        onWriteFile({ includeFile, content }) {
          // Changed in place, so a write causes no render, and `getIncludeFileHashs` hands out
          // this same live object.
          includeFileHashs[includeFile] = xxHash32(content, hashSeed);
        },
      }),
    [makeEventsFunctionCodeWriter],
  );

  const operations = useMemo(() => {
    const load = async (project: Project, codeWriter: EventsFunctionCodeWriter): Promise<void> => {
      console.info('Loading project extensions...');
      const start = performance.now();
      // Edits that are made from now on outdate it again.
      outdatedProject.current = null;
      // Failures must end here: if this function rejected, the loads chained after it would be
      // skipped.
      try {
        await loader.loadProjectEventsFunctionsExtensions(project, codeWriter);
        loadFailure.current = null;
        setError(null);
      } catch (failure) {
        // Lets the next `updateCode` try again.
        outdatedProject.current = project;
        loadFailure.current = reportFailure(failure);
        // Whoever waits for this load reads the error as soon as it has ended.
        flushSync(() => setError(loadFailure.current));
      }
      console.info(`Finished loading project extensions in ${(performance.now() - start).toFixed(2)}ms.`);
    };

    const loadProjectEventsFunctionsExtensions = async (project: Project | null): Promise<void> => {
      if (!project || !codeWriter) return;
      const previousLoad = pendingLoad.current ?? Promise.resolve();
      const ownLoad = previousLoad
        .then(() => load(project, codeWriter))
        .then(() => {
          // Only the last load may clear this. If A ends while B is queued, the ref already holds
          // B and must keep it, or waiting callers would believe that all is done.
          if (pendingLoad.current === ownLoad) pendingLoad.current = null;
        });
      pendingLoad.current = ownLoad;
      return ownLoad;
    };

    const ensureLoadFinished = async (): Promise<void> => {
      if (!pendingLoad.current) return console.info('Events functions extensions are ready.');
      console.info('Waiting on the events functions extensions to finish loading...');
      // Each load starts after the one before it, so awaiting the last covers all that were queued
      // by now.
      await pendingLoad.current;
      console.info('Events functions extensions finished loading.');
    };

    const updateCode = async (): Promise<void> => {
      await ensureLoadFinished();
      // An edit made during a load outdates the code again, so one pass may not be enough.
      while (codeWriter && outdatedProject.current) {
        await loadProjectEventsFunctionsExtensions(outdatedProject.current);
        // A failed load marks its project as outdated, so without this return the loop would retry
        // forever.
        if (loadFailure.current) return;
      }
    };

    const markCodeAsOutdated = (project: Project): void => {
      // A closed project may already be deleted, and must not be loaded by a later `updateCode`.
      if (!loader.isProjectUnloaded(project)) outdatedProject.current = project;
    };

    const reloadProjectEventsFunctionsExtensionMetadata = (
      project: Project | null,
      extension: EventsFunctionsExtension,
    ): void => {
      if (!project || !codeWriter || loader.isProjectUnloaded(project)) return;
      // The new declaration doesn't name the scripts that the code needs.
      markCodeAsOutdated(project);
      try {
        loader.reloadProjectEventsFunctionsExtensionMetadata(project, extension, codeWriter);
      } catch (failure) {
        setError(reportFailure(failure));
      }
    };

    return {
      loadProjectEventsFunctionsExtensions,
      reloadProjectEventsFunctionsExtensions(project) {
        for (const extension of getExtensions(project))
          reloadProjectEventsFunctionsExtensionMetadata(project, extension);
      },
      reloadProjectEventsFunctionsExtensionMetadata,
      markCodeAsOutdated,
      updateCode,
      unloadProjectEventsFunctionsExtensions(project) {
        // Otherwise the next `updateCode` would load the project that is being closed.
        if (outdatedProject.current === project) outdatedProject.current = null;
        loader.unloadProjectEventsFunctionsExtensions(project);
      },
      unloadProjectEventsFunctionsExtension: loader.unloadProjectEventsFunctionsExtension,
      ensureLoadFinished,
      async ensureLoadSucceeded() {
        await updateCode();
        // Stays set until a load succeeds, so an export is refused even if the failure was
        // reported long before.
        const cause = loadFailure.current;
        if (!cause) return;
        const explanation = t(
          "The project's extensions failed to load. Fix or remove the faulty one, or reopen the project, and try again.",
        );
        throw new Error(`${explanation}\n${cause.message}`, { cause });
      },
      getEventsFunctionsExtensionWriter: () => eventsFunctionsExtensionWriter,
      getEventsFunctionsExtensionOpener: () => eventsFunctionsExtensionOpener,
      getIncludeFileHashs: () => includeFileHashs,
    } satisfies Omit<EventsFunctionsExtensionsState, 'eventsFunctionsExtensionsError'>;
  }, [codeWriter, i18n, eventsFunctionsExtensionWriter, eventsFunctionsExtensionOpener]);

  // Keeps the same value while neither part changes, so that a render of the provider alone
  // doesn't render all consumers again.
  const state = useMemo(
    () => ({ ...operations, eventsFunctionsExtensionsError: error }),
    [operations, error],
  );
  return (
    <EventsFunctionsExtensionsContext.Provider value={state}>
      {children}
    </EventsFunctionsExtensionsContext.Provider>
  );
}
