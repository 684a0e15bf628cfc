import type { InputManager } from '@runtime/engine';

export const makeControls = () => ({
  forward: false,
  back: false,
  left: false,
  right: false,
  jump: false,
  sprint: false,
  crouch: false,
  stickForward: 0,
  stickRight: 0,
});
export type Controls = ReturnType<typeof makeControls>;

const keysByControl = {
  forward: ['W', 'Up'],
  back: ['S', 'Down'],
  left: ['A', 'Left'],
  right: ['D', 'Right'],
  jump: ['Space'],
  sprint: ['LeftShift', 'RightShift'],
  crouch: ['C', 'LeftControl', 'RightControl'],
};

export function addPressedKeys(controls: Controls, input: InputManager): void {
  for (const [control, keys] of Object.entries(keysByControl))
    controls[control as keyof typeof keysByControl] ||= keys.some((key) => input.isKeyPressed(key));
}
