import type { ExtensionDeclaration } from './declarations';

/** Instructions for the events of asynchronous functions. */
export const asynchronous: ExtensionDeclaration = {
  name: 'BuiltinAsync',
  fullName: 'Asynchronous functions',
  help: 'Functions that take time, and end in a later frame than they start in.',
  category: 'Advanced',
  icon: 'res/actions/time24.png',
  hasPrefix: true,
  events: {
    Async: {
      name: 'Asynchronous events',
      help: 'What runs once an action has finished. The game creates these by itself.',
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
          help: 'End this function. The actions and sub-events that were waiting for it then run.',
          sentence: 'End the asynchronous function',
          call: 'end',
          onlyFor: 'asynchronousFunction',
        },
      },
    },
  ],
};
