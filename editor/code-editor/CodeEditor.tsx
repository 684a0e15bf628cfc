import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import type { editor as monacoEditor } from 'monaco-editor/editor/editor.api';
import {
  type Ref,
  type SyntheticEvent,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { loadMonaco } from './internal/loadMonaco';
import { showTypeErrors } from './internal/loadRuntimeTypings';
import type { Monaco } from './internal/monacoEntry';
import { suppressDiagnosticsForModel } from './internal/suppressDiagnosticsForModel';
import { codeEditorPreferences } from './preferences';

export interface CodeEditorState {
  scrollTop: number;
  cursorColumn: number;
  cursorLine: number;
}

export interface CodeEditorHandle {
  /** Puts the cursor there, and takes the focus. Lines count from 1. */
  goToLine(line: number): void;
}

export interface CodeEditorProps {
  value: string;
  onChange(value: string): void;
  initialScrollTop?: number;
  initialCursorColumn?: number;
  initialCursorLine?: number;
  /** Called before the editor goes away. */
  saveEditorState?(state: CodeEditorState): void;
  /** In pixels, or a CSS length. */
  width?: number | string;
  height?: number | string;
  onEditorMounted?(): void;
  onFocus?(): void;
  onBlur?(): void;
  suppressedDiagnosticsMessages?: readonly string[];
  ref?: Ref<CodeEditorHandle>;
}

/** Edits JavaScript, with completion for the game runtime. It works in pop-out windows, too. */
export function CodeEditor({ width, height, ...props }: CodeEditorProps) {
  const box = useRef<HTMLDivElement>(null);
  const [loaded, setLoaded] = useState<Monaco | 'loading' | 'failed'>('loading');
  useEffect(() => {
    if (loaded !== 'loading' || !box.current) return;
    const { ownerDocument } = box.current;
    loadMonaco(ownerDocument).then(setLoaded, (error) => {
      // Closing a pop-out aborts what it was loading.
      if (ownerDocument.defaultView?.closed !== false) return;
      console.error('[CodeEditor] Unable to load the code editor:', error);
      setLoaded('failed');
    });
  }, [loaded]);

  const keepInside = (event: SyntheticEvent) => {
    event.stopPropagation();
    event.preventDefault();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps the editor's own menu from opening a second one
    <div
      ref={box}
      style={{ display: 'flex', width: width || 600, height: height || 200 }}
      onContextMenu={keepInside}
    >
      {loaded === 'loading' && <LoadingPlaceholder />}
      {loaded === 'failed' && (
        <RetryPlaceholder onRetry={() => setLoaded('loading')}>
          {t('Unable to load the code editor')}
        </RetryPlaceholder>
      )}
      {typeof loaded === 'object' && <LoadedCodeEditor monaco={loaded} {...props} />}
    </div>
  );
}

/** Completions and tooltips are shown outside of the editor's ancestors, which would clip them. */
function createPopupsLayer(page: Document): HTMLElement {
  const layer = page.body.appendChild(page.createElement('div'));
  // The colors of the theme are defined on this class.
  layer.className = 'monaco-editor';
  Object.assign(layer.style, { position: 'fixed', top: 0, left: 0, zIndex: 1400 });
  return layer;
}

function LoadedCodeEditor({ monaco, ref, ...props }: CodeEditorProps & { monaco: Monaco }) {
  const codeEditorThemeName = usePreference(codeEditorPreferences.codeEditorThemeName);
  const fontSize = usePreference(codeEditorPreferences.eventsSheetZoomLevel);
  const showJsTypeError = usePreference(codeEditorPreferences.showJsTypeError);
  const container = useRef<HTMLDivElement>(null);
  const editorRef = useRef<monacoEditor.IStandaloneCodeEditor>(null);
  const latest = useLatestRef({ ...props, fontSize });
  /** What the parent was last told, or last gave. */
  const knownValue = useRef(props.value);

  useLayoutEffect(() => monaco.editor.setTheme(codeEditorThemeName), [monaco, codeEditorThemeName]);
  useEffect(() => showTypeErrors(monaco, showJsTypeError), [monaco, showJsTypeError]);

  useLayoutEffect(() => {
    const { value, fontSize, initialCursorLine, initialCursorColumn, initialScrollTop } = latest.current;
    const popups = createPopupsLayer(container.current!.ownerDocument);
    const editor = monaco.editor.create(container.current!, {
      value,
      fontSize,
      language: 'javascript',
      ariaLabel: t('JavaScript code'),
      automaticLayout: true,
      scrollBeyondLastLine: false,
      minimap: { enabled: false },
      wordWrap: 'on',
      tabSize: 2,
      fixedOverflowWidgets: true,
      overflowWidgetsDomNode: popups,
      // Shortcuts of the page leave the keys of text fields alone, and know a text area as one.
      editContext: false,
      // At its ends, the wheel scrolls the sheet around it.
      scrollbar: { alwaysConsumeMouseWheel: false },
    });
    editorRef.current = editor;
    const suppression = suppressDiagnosticsForModel(
      monaco,
      editor.getModel()!,
      () => latest.current.suppressedDiagnosticsMessages ?? [],
    );
    editor.onDidChangeModelContent(({ isFlush }) => {
      // A flush is the parent's own value. With mixed line endings it reads back differently, yet it is no edit.
      if (isFlush || editor.getValue() === knownValue.current) return;
      knownValue.current = editor.getValue();
      latest.current.onChange(knownValue.current);
    });
    editor.onDidFocusEditorText(() => latest.current.onFocus?.());
    editor.onDidBlurEditorText(() => latest.current.onBlur?.());
    editor.setScrollTop(initialScrollTop ?? 0);
    editor.setPosition({ lineNumber: initialCursorLine || 1, column: initialCursorColumn || 1 });
    const start = editor.getPosition()!;
    const startScrollTop = editor.getScrollTop();
    latest.current.onEditorMounted?.();
    return () => {
      const position = editor.getPosition();
      const scrollTop = editor.getScrollTop();
      const isMoved = !position?.equals(start) || scrollTop !== startScrollTop;
      // Removing a focused element fires no blur event.
      if (editor.hasTextFocus()) latest.current.onBlur?.();
      // Whoever only scrolls past the code changes nothing in the project.
      if (position && isMoved)
        latest.current.saveEditorState?.({
          scrollTop,
          cursorColumn: position.column,
          cursorLine: position.lineNumber,
        });
      suppression.dispose();
      editor.dispose();
      popups.remove();
    };
  }, [monaco]);

  useEffect(() => editorRef.current?.updateOptions({ fontSize }), [fontSize]);
  useLayoutEffect(() => {
    if (props.value === knownValue.current) return;
    knownValue.current = props.value;
    editorRef.current?.setValue(props.value);
  }, [props.value]);
  useImperativeHandle(ref, () => ({
    goToLine(lineNumber) {
      editorRef.current?.setPosition({ lineNumber, column: 1 });
      editorRef.current?.revealLineInCenterIfOutsideViewport(lineNumber);
      editorRef.current?.focus();
    },
  }));

  // The class defines the colors of the theme for the context menu, which opens beside the editor.
  return <div ref={container} className="monaco-component" style={{ flex: 1, minWidth: 0 }} />;
}
