import { number, text } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

/** The kinds of events, and the conditions that join others. */
export const commonInstructions: ExtensionDeclaration = {
  name: 'BuiltinCommonInstructions',
  fullName: 'Events and logic',
  help: 'The events themselves, and conditions that join or compare others.',
  category: 'General',
  icon: 'res/events/standard_black.svg',
  helpPath: '/events',
  hasPrefix: true,
  events: {
    Standard: {
      name: 'Standard event',
      help: 'Runs its actions when its conditions are true.',
      icon: 'res/events/standard_black.svg',
    },
    Else: {
      name: 'Else',
      help: 'Runs when the event before it did not run at all. It can have conditions of its own. For the instances that the event before it has left out, use an event with the inverted condition.',
      icon: 'res/events/else_black.svg',
    },
    Comment: {
      name: 'Comment',
      help: 'A note for whoever reads the events. The game ignores it.',
      icon: 'res/events/comment_black.svg',
    },
    Repeat: {
      name: 'Repeat',
      help: 'Runs several times in a row.',
      icon: 'res/events/repeat_black.svg',
    },
    ForEach: {
      name: 'For each object',
      help: 'Runs once for each picked instance of an object, with only that one picked.',
      icon: 'res/events/foreach_black.svg',
    },
    ForEachChildVariable: {
      name: 'For each child variable',
      help: 'Runs once for each child of a structure or an array.',
      icon: 'res/events/foreach_variable_black.svg',
    },
    While: {
      name: 'While',
      help: 'Runs again and again, within one frame, for as long as its first conditions are true.',
      icon: 'res/events/while_black.svg',
    },
    Group: {
      name: 'Event group',
      help: 'Keeps events together under a name, so that they can be folded.',
      icon: 'res/events/group_black.svg',
    },
    Link: {
      name: 'Link external events',
      help: 'Runs the events of another sheet, as if they stood here.',
      icon: 'res/events/link_black.svg',
    },
    JsCode: {
      name: 'JavaScript code',
      help: 'Runs code written in JavaScript.',
      icon: 'res/events/javascript_black.svg',
    },
  },
  sections: [
    {
      group: '',
      icon: 'res/conditions/logic_black.svg',
      context: 'none',
      conditions: {
        Or: {
          name: 'Or',
          help: 'True when at least one of its conditions is true. It picks the instances for which one of them is true: of an object that only false conditions mention, none stays picked.',
          sentence: 'At least one of these conditions is true:',
          call: '',
          hasSubConditions: true,
        },
        And: {
          name: 'And',
          help: 'True when all of its conditions are true.',
          sentence: 'All of these conditions are true:',
          call: '',
          hasSubConditions: true,
        },
        Not: {
          name: 'Not',
          help: 'True when at least one of its conditions is false.',
          sentence: 'Not all of these conditions are true:',
          call: '',
          hasSubConditions: true,
        },
        Once: {
          name: 'Trigger once while true',
          help: 'Run the actions just once when the conditions above become true, instead of in every frame. It remembers its place in the events, not an instance or a round: all rounds of a loop share it, and so do all calls of a function. In a behavior or a custom object, each instance has its own. Leave it out where the actions end the condition themselves, as deleting does: an enemy that dies one frame after another one would stay.',
          sentence: 'Trigger once',
          call: '',
        },
        CompareNumbers: {
          name: 'Compare two numbers',
          help: 'Compare two numbers, or the results of two calculations. It picks no instances, and of an object it only looks at the first one: to find those with a position or a variable, use the conditions of the object.',
          sentence: '{first}',
          parameters: { first: number('First number') },
          compares: { type: 'number', label: 'Second number' },
          call: '',
        },
        CompareStrings: {
          name: 'Compare two texts',
          help: 'Compare two texts. It picks no instances: to find those with a text or a variable, use the conditions of the object.',
          sentence: '{first}',
          parameters: { first: text('First text') },
          compares: { type: 'string', label: 'Second text' },
          call: '',
        },
      },
    },
  ],
};
