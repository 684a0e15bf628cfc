/*
 * Collects the names of variables by walking events with a visitor that keeps the uses resolved to
 * given containers. The methods differ in the containers they pass and in the sheets they walk:
 * the whole project, or a scene with what it links. Names gather in a set, so each appears once,
 * in the order of discovery. The search for global variables is a generator, which can run in
 * steps or at once.
 */
import { SetString, type VectorString } from '../../binding/collections';
import { runAtOnce } from '../../binding/steps';
import type { EventsList } from '../../events/EventsList';
import { EventsScope } from '../../events/EventsScope';
import { type EventsVisitor, walkEvents, walkProject, walkSheets } from '../../events/walkEvents';
import type { Platform } from '../../metadata/Platform';
import type { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Layout } from '../../project/Layout';
import type { Project } from '../../project/Project';
import { visitNames } from './visitNames';
import { walkSceneAndLinks } from './walkSceneAndLinks';

/** Finds the names of the variables that events use, declared or not. */
export class EventsVariablesFinder {
  /** Of one container, in all events that can use it. */
  static findAllVariables(project: Project, variables: VariablesContainer): SetString {
    const names = new Set<string>();
    walkProject(project, visitVariablesOf([variables], names));
    return new SetString(names);
  }

  static findAllGlobalVariables(_platform: Platform, project: Project): SetString {
    return runAtOnce(EventsVariablesFinder.findGlobalVariablesInSteps(project));
  }
  /** The events of a whole game take long. Each step searches one sheet. */
  static *findGlobalVariablesInSteps(project: Project): Generator<undefined, SetString> {
    const sheets: [EventsList, EventsScope][] = [];
    // Only lists the sheets: returning false keeps the walk out of their events, which are left to
    // the steps below.
    walkSheets(project, {
      sheet(...sheet) {
        sheets.push(sheet);
        return false;
      },
    });
    const names = new Set<string>();
    const visitor = visitVariablesOf([project.variables], names);
    for (const [events, scope] of sheets) {
      // The caller can change the project between two steps, so a sheet listed earlier may be gone
      // by its turn.
      if (events.isAlive) walkEvents(events, scope, visitor);
      yield;
    }
    return new SetString(names);
  }

  static findAllLayoutVariables(_platform: Platform, project: Project, layout: Layout): SetString {
    const names = new Set<string>();
    walkSceneAndLinks(project, layout, visitVariablesOf([layout.variables], names));
    return new SetString(names);
  }

  /** Takes an object or a group. */
  static findAllObjectVariables(
    _platform: Platform,
    project: Project,
    layout: Layout,
    objectName: string,
  ): SetString {
    const names = new Set<string>();
    const { objects } = new EventsScope({ project, layout }).containers;
    // A group stands for several containers, so a variable that only one of its objects uses is
    // found too.
    const visitor = visitVariablesOf(objects.variablesContainersOf(objectName), names);
    walkSceneAndLinks(project, layout, visitor);
    return new SetString(names);
  }
}

/** The same as a list, for iteration. */
export class EventsVariablesNamesFinder {
  static findAllObjectVariables(
    platform: Platform,
    project: Project,
    layout: Layout,
    objectName: string,
  ): VectorString {
    return EventsVariablesFinder.findAllObjectVariables(
      platform,
      project,
      layout,
      objectName,
    ).toNewVectorString();
  }
}

const visitVariablesOf = (containers: readonly VariablesContainer[], names: Set<string>): EventsVisitor =>
  visitNames((use) => {
    // Only root variables count: `Settings.Music` adds `Settings`, while the use of `Music` has a
    // parent and is skipped.
    if (use.kind !== 'variable' || use.parents.length > 0) return;
    // One use can belong to several containers, as with a variable of a group; a single match is
    // enough.
    if (use.containers.some((container) => containers.includes(container))) names.add(use.name);
  });
