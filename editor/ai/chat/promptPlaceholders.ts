/** Examples of what to ask, one of which is in the empty input. */
export const newGamePromptPlaceholders = [
  'Start a simple platformer with a player that can move and jump',
  'Begin a top-down adventure with one controllable character.',
  'Start a game where a ball can bounce around the screen',
  'Start a quizz game with a question and 4 answers',
  'Make a minimal 3D shooter',
  'Start a simple endless runner game',
  'Begin a driving game with a controllable car',
  'Create a simple flying game with obstacles to avoid',
];

export const existingGamePromptPlaceholders = [
  'What would you add to my game?',
  'How to make my game more fun?',
  'What is a good Varnoth feature I could use in my game?',
  'I want to add a leaderboard',
  'I want to display the health of my player',
  'I want to add an explosion when an enemy is destroyed',
  'I want to create a main menu for my game',
  'Add solid rocks that falls from the sky at a random position around the player every 0.5 seconds',
  'Add a score and display it on the screen',
  'Create a 3D explosion when the player is hit',
];
