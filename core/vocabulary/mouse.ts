import { layer, mouseButton, number, objects, yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

const onLayer = { layer: layer() };
const touch = { touch: number('Touch identifier') };

export const mouse: ExtensionDeclaration = {
  name: 'BuiltinMouse',
  fullName: 'Mouse and touch',
  help: 'Find out where the player points, clicks and touches.',
  category: 'Input',
  icon: 'res/actions/mouse24.png',
  helpPath: '/all-features/mouse-touch',
  sections: [
    {
      group: '',
      icon: 'res/actions/mouse24.png',
      tools: 'input',
      values: {
        CursorX: {
          name: 'Cursor X position',
          subject: 'the X position of the cursor or of a touch',
          sentence: 'the cursor X position (layer: {layer})',
          options: onLayer,
          context: 'currentContainer',
          get: 'getCursorX',
        },
        CursorY: {
          name: 'Cursor Y position',
          subject: 'the Y position of the cursor or of a touch',
          sentence: 'the cursor Y position (layer: {layer})',
          options: onLayer,
          context: 'currentContainer',
          get: 'getCursorY',
        },
      },
      conditions: {
        IsCursorOnObject: {
          name: 'Cursor or touch on an object',
          help: 'Check if the player points at an object with the mouse or a finger, and pick it. For a click, also add "Mouse button just pressed". To check that there is none at this place, put the condition into "Not".',
          sentence: 'The cursor or a touch is on {object}',
          parameters: {
            object: objects('Object'),
            isPrecise: yesNo('Only on its collision mask?', 'yes'),
          },
          call: 'isCursorOnObject',
          picks: true,
        },
        MouseButtonPressed: {
          name: 'Mouse button or touch held',
          help: 'Check if a mouse button is held down. A touch counts as the left button.',
          sentence: '{button} mouse button is held (or a touch)',
          parameters: { button: mouseButton('Button to check') },
          call: 'isMouseButtonPressed',
        },
        MouseButtonJustPressed: {
          name: 'Mouse button just pressed',
          help: 'Check if a mouse button has only just been pressed. A touch counts as the left button.',
          sentence: '{button} mouse button was just pressed (or a touch started)',
          parameters: { button: mouseButton('Button to check') },
          call: 'isMouseButtonJustPressed',
        },
        MouseButtonReleased: {
          name: 'Mouse button released',
          help: 'Check if a mouse button has just been let go. A touch counts as the left button.',
          sentence: '{button} mouse button was just released (or a touch ended)',
          parameters: { button: mouseButton('Button to check') },
          call: 'wasMouseButtonReleased',
        },
        MouseWheelUp: {
          name: 'Mouse wheel up',
          help: 'Check if the player scrolls up.',
          sentence: 'The mouse wheel scrolls up',
          call: 'isMouseWheelUp',
        },
        MouseWheelDown: {
          name: 'Mouse wheel down',
          help: 'Check if the player scrolls down.',
          sentence: 'The mouse wheel scrolls down',
          call: 'isMouseWheelDown',
        },
        IsCursorInside: {
          name: 'Cursor inside the game window',
          help: 'Check if the cursor is inside the window of the game.',
          sentence: 'The cursor is inside the window',
          call: 'isCursorInside',
        },
      },
      actions: {
        HideCursor: {
          name: 'Hide the cursor',
          help: 'Hide the cursor while it is over the game.',
          sentence: 'Hide the cursor',
          call: 'hideCursor',
        },
        ShowCursor: {
          name: 'Show the cursor',
          help: 'Show the cursor again.',
          sentence: 'Show the cursor',
          call: 'showCursor',
        },
      },
    },
    {
      group: 'Multitouch',
      icon: 'res/conditions/touch_black.svg',
      tools: 'input',
      conditions: {
        HasAnyTouchOrMouseStarted: {
          name: 'A new touch has started',
          help: 'Check if the player has just touched the screen or clicked. The expression "New touch identifier" tells which touch it is.',
          sentence: 'A new touch has started',
          call: 'hasAnyTouchStarted',
        },
        PopStartedTouch: {
          name: 'Take the next new touch',
          help: 'Check if there is another new touch to handle, and move on to it. The expression "Last touch identifier" then stands for it.',
          sentence: 'Take the next touch that has started',
          call: 'popStartedTouch',
          isAdvanced: true,
        },
        PopEndedTouch: {
          name: 'Take the next ended touch',
          help: 'Check if there is another touch that has just ended, and move on to it. The expression "Last ended touch identifier" then stands for it.',
          sentence: 'Take the next touch that has ended',
          call: 'popEndedTouch',
          isAdvanced: true,
        },
        HasTouchEnded: {
          name: 'A touch has ended',
          help: 'Check if a certain touch has just ended.',
          sentence: 'The touch with identifier {touch} has ended',
          parameters: touch,
          call: 'hasTouchEnded',
        },
      },
      numbers: {
        StartedTouchId: {
          name: 'New touch identifier',
          help: 'Return the identifier of a touch that has just started. With it, events can follow the touch until it ends.',
          call: 'getStartedTouchId',
        },
        LastTouchId: {
          name: 'Last touch identifier',
          help: 'Return the identifier of the touch that was taken last.',
          call: 'getLastTouchId',
        },
        LastEndedTouchId: {
          name: 'Last ended touch identifier',
          help: 'Return the identifier of the ended touch that was taken last.',
          call: 'getLastEndedTouchId',
        },
        TouchX: {
          name: 'Touch X position',
          help: 'Return the X position of a touch, on a layer.',
          parameters: { ...touch, ...onLayer },
          context: 'currentContainer',
          call: 'getTouchX',
        },
        TouchY: {
          name: 'Touch Y position',
          help: 'Return the Y position of a touch, on a layer.',
          parameters: { ...touch, ...onLayer },
          context: 'currentContainer',
          call: 'getTouchY',
        },
      },
    },
  ],
};
