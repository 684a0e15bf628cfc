/**
 * The instruction editor alone, on the largest scene of a starter template. `?conditions` edits a condition,
 * `&type=Create` an existing instruction, `&theme=Nord` chooses the theme. It is no part of the editor.
 */
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { i18n } from '@foundation/i18n';
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { I18nProvider } from '@lingui/react';
import { AlertDialogProvider } from '@ui/dialogs/AlertDialogProvider';
import { UiThemeProvider } from '@ui/themes/UiThemeProvider';
import { createRoot } from 'react-dom/client';
import { InstructionEditorDialog } from '../InstructionEditorDialog';
import { WithoutResourceSources } from './WithoutResourceSources';

const query = new URLSearchParams(window.location.search);
if (query.has('theme'))
  localStorage.setItem('vn-preferences', JSON.stringify({ themeName: query.get('theme') }));

const folder = 'templates/cloud-hopper';
const project = new vn.Project();
unserializeFromJSObject(project, await (await fetch(`${folder}/cloud-hopper.json`)).json());
for (const resource of project.getResourcesManager().resources)
  resource.setFile(`${folder}/${resource.getFile()}`);
const layout = project.layouts.toSorted((a, b) => b.objects.objects.length - a.objects.objects.length)[0];
const instruction = new vn.Instruction();
instruction.setType(query.get('type') ?? '');
const report = () => console.info(JSON.stringify(instruction.save()));
const workbench = { extensions: { onCreateNewExtensionWithBehavior: report } } as unknown as Workbench;

createRoot(document.getElementById('root')!).render(
  <PreferencesProvider>
    <I18nProvider i18n={i18n}>
      <UiThemeProvider>
        <AlertDialogProvider>
          <WorkbenchContext value={workbench}>
            <WithoutResourceSources>
              <InstructionEditorDialog
                projectScopedContainersAccessor={new ProjectScopedContainersAccessor({ project, layout })}
                instruction={instruction}
                isCondition={query.has('conditions')}
                isNewInstruction={!query.has('type')}
                onSubmit={report}
                onCancel={report}
                openInstructionOrExpression={report}
              />
            </WithoutResourceSources>
          </WorkbenchContext>
        </AlertDialogProvider>
      </UiThemeProvider>
    </I18nProvider>
  </PreferencesProvider>,
);
