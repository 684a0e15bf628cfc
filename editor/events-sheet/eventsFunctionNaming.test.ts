import { createCoreLibrary } from '@core/initialize';
import { expect, it } from 'vitest';
import {
  canCreateEventsFunction,
  getUniqueExtensionName,
  getUniqueFunctionName,
} from './eventsFunctionNaming';

globalThis.vn = createCoreLibrary();

it('gives extracted events no name that something built-in has', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const builtIn = vn.JsPlatform.get().extensions[0]!.getName();
  expect(getUniqueExtensionName(project, builtIn)).toBe(`${builtIn}2`);
  expect(getUniqueFunctionName(project, 'New', 'onSceneLoaded')).toBe('onSceneLoaded2');
  const eventsFunction = new vn.EventsFunction();
  eventsFunction.setName('onSceneLoaded');
  expect(canCreateEventsFunction(project, 'New', eventsFunction)).toBe(false);
});
