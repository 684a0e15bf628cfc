import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { EventsScript } from './EventsScript';
import type { FunctionCode } from './FunctionCode';
import { recordCode, textCode } from './javaScript';
import { KnownObject, type ObjectSource } from './objects';
import type { NamedValue, Surroundings } from './Surroundings';

/**
 * The events of a scene. Their functions are nested in the one that runs when the scene starts: names are resolved
 * there, once.
 */
export class SceneSurroundings implements Surroundings {
  readonly isClosure = true;
  /** Code for `EventHashes.continuations`. */
  readonly continuations: string[] = [];

  scene(code: FunctionCode): string {
    return code.use('scene');
  }
  container(code: FunctionCode): string {
    return this.scene(code);
  }
  objectsContext(code: FunctionCode): string {
    return this.scene(code);
  }
  functionContext(): string {
    return 'undefined';
  }
  triggerOwner(code: FunctionCode): string {
    return this.scene(code);
  }

  /** The continuation is registered with the scene, so that a saved game can resume it. */
  continueAfter(task: string, after: FunctionCode, code: FunctionCode): string {
    const { script } = code;
    const names = after.getParameters();
    const lists = names.filter((name) => script.findPicked(name));
    const variables = names.filter((name) => !script.findPicked(name));
    this.continuations.push(`${after.name}: [${[after.hashEvent(), ...variables.map(textCode)].join(', ')}]`);
    // One is missing when its instances were deleted meanwhile, or when the event picks the object only since an update.
    const picked = lists.map((list) => {
      const { name } = script.findPicked(list)!;
      return `${name === list ? list : `${textCode(name)}: ${list}`} = []`;
    });
    const given = `(${recordCode(picked)}, ${recordCode(variables)}) => ${after.name}(${names.join(', ')})`;
    const start = script.file.names.of(
      after,
      'start',
      `start${after.name.charAt(0).toUpperCase()}${after.name.slice(1)}`,
    );
    script.share(code, start, `scene.registerContinuation(${textCode(after.name)}, ${given})`);
    const handed = [lists, variables].map((some) => recordCode(some.map((name) => code.use(name))));
    return `${start}(${task}, ${handed.join(', ')});`;
  }

  makeObject(name: string, { file }: EventsScript): ObjectSource {
    return new KnownObject(
      name,
      file.names.of('picked', name),
      (code) => `${this.scene(code)}.getLivingObjects(${textCode(name)})`,
    );
  }

  findValue(container: VariablesContainer, name: string, code: FunctionCode): NamedValue {
    const { file, share } = code.script;
    const variable = file.names.of(container, name);
    if (container.sourceType === VariablesContainer.Local)
      return { kind: 'variable', code: code.use(variable) };
    const owner = container.sourceType === VariablesContainer.Global ? 'scene.getGame()' : 'scene';
    return {
      kind: 'variable',
      code: share(code, variable, `${owner}.getVariables().get(${textCode(name)})`),
    };
  }
  behaviorName(name: string): string {
    return textCode(name);
  }
  resourceName(name: string): string {
    return textCode(name);
  }
}
