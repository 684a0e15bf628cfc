import type { ExtensionDeclaration } from './declarations';

/** What the events of functions that take time need. */
export const asynchronous: ExtensionDeclaration = {
  name: 'BuiltinAsync',
  fullName: 'Asynchronous functions',
  help: 'Functions that end later than the frame in which they start.',
  category: 'Advanced',
  icon: 'res/actions/time24.png',
  hasPrefix: true,
  events: {
    Async: {
      name: 'Asynchronous events',
      help: 'What runs once an action has ended. The game makes these by itself.',
      icon: 'res/actions/time24.png',
    },
  },
  sections: [
    {
      group: '',
      icon: 'res/actions/time24.png',
      tools: 'functions',
      context: 'eventsFunctionContext',
      actions: {
        EndAsynchronousFunction: {
          name: 'End asynchronous function',
          help: 'Mark an asynchronous function as finished: actions and sub-events that wait for it then go on.',
          sentence: 'End the asynchronous function',
          call: 'end',
          onlyFor: 'asynchronousFunction',
        },
      },
    },
  ],
};
