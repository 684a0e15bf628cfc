import { BoundObject } from '../binding/BoundObject';
import { translate } from '../binding/translation';

/** The base of everything that an extension declares: user-facing texts and flags. */
export abstract class Declaration extends BoundObject {
  /** The type by which projects refer to it; the plain name for an extension. */
  name = '';
  fullName = '';
  description = '';
  icon = '';
  helpPath = '';
  hidden = false;
  private = false;
  /** Scripts of the runtime that implement it, in the order in which they load. */
  includeFiles: string[] = [];
  /** The version of the editor since which it is deprecated. */
  deprecationVersion = '';
  deprecationMessage = '';

  /**
   * The library's own texts are in English and translated on each access: the page can change its language. Modules
   * translate theirs while they declare them, and users write theirs as they like.
   */
  isBuiltIn = false;
  protected localize(text: string): string {
    return this.isBuiltIn ? translate(text) : text;
  }

  getName(): string {
    return this.name;
  }
  getFullName(): string {
    return this.localize(this.fullName);
  }
  setFullName(fullName: string): this {
    this.fullName = fullName;
    return this;
  }
  getDescription(): string {
    return this.localize(this.description);
  }
  setDescription(description: string): this {
    this.description = description;
    return this;
  }
  getIconFilename(): string {
    return this.icon;
  }
  getHelpPath(): string {
    return this.helpPath;
  }
  setHelpPath(path: string): this {
    this.helpPath = path;
    return this;
  }

  /** Replaces the scripts named so far. */
  setIncludeFile(path: string): this {
    this.includeFiles = [path];
    return this;
  }
  addIncludeFile(path: string): this {
    return this.addIncludeFiles([path]);
  }
  addIncludeFiles(paths: readonly string[]): this {
    this.includeFiles = [...new Set([...this.includeFiles, ...paths])];
    return this;
  }

  /** Hidden declarations are not offered, and go on working where they are used. */
  isHidden(): boolean {
    return this.hidden;
  }
  setHidden(isHidden = true): this {
    this.hidden = isHidden;
    return this;
  }
  /** Private declarations are only offered inside their extension. */
  isPrivate(): boolean {
    return this.private;
  }
  setPrivate(isPrivate = true): this {
    this.private = isPrivate;
    return this;
  }
  isDeprecated(): boolean {
    return this.deprecationVersion !== '';
  }
  getDeprecationVNVersion(): string {
    return this.deprecationVersion;
  }
  getDeprecationMessage(): string {
    return this.localize(this.deprecationMessage);
  }
  markAsDeprecated(sinceVersion: string, message = ''): this {
    this.deprecationVersion = sinceVersion;
    this.deprecationMessage = message;
    return this;
  }
}
