/** What agents read before they write events. `eventScriptGuide.browser.test.ts` plays every example. */
export const eventScriptGuide = `
Events are the rules of a game. In every frame they run from top to bottom: when all conditions of an event are true, its actions run, and then its sub-events. EventScript writes one statement on each line, and indents the body of an event. \`#\` starts a comment that is not stored.

The examples use the sprite Hero, the objects Coin (with a variable Value) and Rock, and the text object Label.

\`\`\`eventscript
group "Score":
  comment "DepartScene is true in the first frame only."
  if DepartScene():
    SetNumberVariable(Score, =, 0)
  if Collision(Hero, Coin):
    SetNumberVariable(Score, +, Coin.Value)
    Delete(Coin)
  always:
    TextContainerCapability::TextContainerBehavior::SetValue(Label, Text, =, "Score: " + ToString(Score))
\`\`\`

## Conditions pick instances

A condition on an object keeps only the instances for which it is true, and the actions and sub-events act on those: above, only the touched coin is deleted. \`Create\` picks the new instance, which is drawn in front of all others on its layer. It joins those of the object that the event has picked or created before: create two with different values in events of their own. An event that picks nothing acts on all instances, and so does one after the condition \`AjoutObjConcern(Coin)\`, whatever was picked before. An expression such as \`Coin.Value\` reads the first picked instance, unless the action is on Coin itself: use \`for each\` to go through them.

Join conditions with \`and\`, \`Or(a, b)\`, \`not\` and parentheses. \`once\`, written last, is true only when the conditions before it have just become true. \`else\` follows an \`if\` of the same level.

\`\`\`eventscript
if Or(KeyFromTextPressed("Right"), KeyFromTextPressed("D")) and not Collision(Hero, Rock):
  SetX(Hero, +, 120 * TimeDelta())
  AnimatableCapability::AnimatableBehavior::SetName(Hero, Animation, =, "Walk")
else:
  AnimatableCapability::AnimatableBehavior::SetName(Hero, Animation, =, "Idle")
if NumberVariable(Score, >=, 1) and once:
  SetBooleanVariable(HasScored, True)
if DepartScene():
  ResetTimer("spawn")
if CompareTimer("spawn", >, 2):
  Create(Rock, RandomInRange(0, 700), 500)
  SetNumberObjectVariable(Rock, Speed, =, 50)
  ResetTimer("spawn")
\`\`\`

## Arguments

\`search_docs\` and \`read_full_docs\` give every condition and action as \`Name({argument}, ...)\`. Optional arguments can be left empty, or left out at the end.

- Bare, without quotes: objects and groups, behaviors (by their name on the object), variables (\`Score\`, \`Save.best\`, \`List[0]\`), resources (\`assets/jump.ogg\`), \`yes\`/\`no\`, \`True\`/\`False\`, and signs. Actions take \`=\` \`+\` \`-\` \`*\` \`/\`; conditions take \`=\` \`!=\` \`<\` \`<=\` \`>\` \`>=\`.
- Numbers are expressions: \`Hero.X() + 10\`, \`Coin.Value\`, \`Hero.PlatformerObject::JumpSpeed()\`, \`RandomInRange(1, 6)\`, \`Max(0, Score)\`. They have \`+ - * /\` but no comparisons: use \`BuiltinCommonInstructions::CompareNumbers(a, <, b)\`.
- Texts are expressions too, in double quotes and joined with \`+\`. That includes the names of keys, layers, scenes, animations and timers, and colors (\`"255;128;0"\`). Inside a text, write \`\\"\` for a quote and \`\\n\` for a line break.
- Each type of variable has its instructions: \`NumberVariable\`, \`StringVariable\`, \`BooleanVariable\`, and \`SetNumberVariable\` and so on. For the variables of objects: \`NumberObjectVariable(Coin, Value, >, 1)\`, \`SetStringObjectVariable\` and so on.
- A variable that an instruction names is declared if it is missing: in the scene, or on the object. To keep a value across scenes, first declare a global variable with \`add_or_edit_variable\`. A missing behavior is added to its object. Objects, layers, scenes and resources must exist.

## Other events

The body of an event is its \`local\` variables, then its actions, then its sub-events; an empty body is \`pass\`. Every loop can end with \`index Name\` (a counter from 0) and with \`if\` and conditions. \`limit\` needs \`order by\`, and counts instances before these conditions filter them. \`disabled\` before an event turns it off.

\`\`\`eventscript
if DepartScene():
  local array Bonuses = [10, 20]
  repeat 3 times index Column:
    Create(Coin, 500 + Column * 50, 400)
  for each Coin order by Coin.Value desc limit 2 if NumberObjectVariable(Coin, Value, >, 0):
    SetNumberVariable(Total, +, Coin.Value)
  for each child in Bonuses value Bonus key Position:
    SetNumberVariable(Total, +, Bonus)
  while NumberVariable(Total, <, 100):
    SetNumberVariable(Total, *, 2)
  always:
    Wait(0.5)
    SetStringVariable(Stage, =, "playing")
disabled always:
  Delete(Hero)
js(Rock) """
for (const rock of objects) rock.setAngle(45);
"""
\`\`\`

\`Wait\` delays the rest of its event; \`await\` before an action waits for its end where the documentation says so. \`link "Name"\` runs external events in its place. The code of \`js\` gets \`runtimeScene\` and the picked \`objects\`: prefer actions, which the user can read and edit.

## Placing and changing events

\`read_events_source\` ends the first line of each event with its id (\`# event-2.1\`). Ids are positions, so they change when events are inserted or deleted; all batches of one \`generate_events\` call use the ids from before the call.

| \`placement_relation\` | does |
| --- | --- |
| \`append_to_end\` | adds the events at the end of the sheet (the default; no target) |
| \`insert_before_event\`, \`insert_after_event\` | adds them beside the target |
| \`insert_as_sub_event\` | adds them at the end of the target, such as a group |
| \`replace_event_but_keep_existing_sub_events\` | replaces the target, and keeps its sub-events |
| \`replace_entire_event_and_sub_events\` | replaces the target with all that is in it |
| \`insert_actions_conditions_at_start\`, \`insert_actions_conditions_at_end\` | adds the conditions and actions of the script's event to the target |
| \`replace_all_actions\`, \`replace_all_conditions\` | replaces one of the target's lists |
| \`delete\` | deletes the target (no script) |

For a small change, give \`edits\` in place of a script. Those of \`js\` events need a call without any script.

\`\`\`json
{
  "scope": { "type": "scene", "scene_name": "Level" },
  "extension_names_list": "",
  "event_batches": [
    {
      "placement_relation": "replace_event_but_keep_existing_sub_events",
      "placement_target_event_id": "event-0.2",
      "edits": [{ "old_string": "Coin.Value", "new_string": "10 * Coin.Value" }]
    },
    {
      "placement_relation": "insert_as_sub_event",
      "placement_target_event_id": "Score",
      "event_script": "if NumberVariable(Score, >=, 10):\\n  Hide(Rock)"
    }
  ]
}
\`\`\`
`.trim();
