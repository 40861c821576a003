// HTML dialogs in front of the game's canvas.

import { ensureFonts } from '../../engine/text/fonts';
import { UrlUtils } from '../../framework/utils/urlUtils';

export interface DialogButton {
  text: string;
  /** Result of the dialog if this button is clicked. */
  isConfirmation: boolean;
  isPrimary?: boolean;
  /** True for buttons that cost money. */
  isPayment?: boolean;
}

export interface PageDialog {
  /** Resolves to `isConfirmation` of the clicked button. */
  readonly choice: Promise<boolean>;
  setText(text: string): void;
  setButtons(buttons: DialogButton[]): void;
  /** Closes the dialog. `choice` never resolves then. */
  close(): void;
}

const FONT_WEIGHT = 500;
/** Sets a text, and loads the characters that its font needs. */
function writeText(element: HTMLElement, text: string, font = 'display'): void {
  ensureFonts(font, FONT_WEIGHT, text);
  element.textContent = text;
}

/** Opens a dialog made of HTML elements, so that it works even if the game can't draw. */
export function openPageDialog(title: string, text: string, buttons: DialogButton[]): PageDialog {
  const overlay = document.createElement('div');
  overlay.className = 'page-backdrop';
  const dialog = document.createElement('section');
  dialog.className = 'page-dialog';
  const heading = document.createElement('h2');
  writeText(heading, title);
  const body = document.createElement('p');
  writeText(body, text, 'body');
  const buttonBar = document.createElement('div');
  dialog.append(heading, body, buttonBar);
  overlay.append(dialog);
  let resolveChoice: (value: boolean) => void;
  const choice = new Promise<boolean>((resolve) => {
    resolveChoice = resolve;
  });
  const createButton = ({ text, isConfirmation, isPrimary, isPayment }: DialogButton): HTMLElement => {
    const button = document.createElement('button');
    writeText(button, text);
    button.value = isConfirmation ? 'yes' : 'no';
    if (isPayment) button.className = 'main pay';
    else if (isPrimary) button.className = 'main';
    button.onclick = () => {
      overlay.remove();
      resolveChoice(isConfirmation);
    };
    return button;
  };
  const setButtons = (list: DialogButton[]): void => buttonBar.replaceChildren(...list.map(createButton));
  setButtons(buttons);
  document.body.append(overlay);
  return {
    choice,
    setButtons,
    setText: (newText) => writeText(body, newText, 'body'),
    close: () => overlay.remove(),
  };
}

/**
 * Handles the back button by a click on "no" in the front dialog, if it has one. Returns false if no dialog is open.
 */
export function dismissPageDialog(): boolean {
  const frontDialog = [...document.querySelectorAll('.page-backdrop')].at(-1);
  frontDialog?.querySelector<HTMLElement>('button[value=no]')?.click();
  return frontDialog !== undefined;
}

export const RELOAD_BUTTON = { text: '重新加载', isConfirmation: true, isPrimary: true };

/** Shows a dialog that reloads the page if the player agrees. */
export function showReloadDialog(
  title: string,
  text: string,
  buttons: DialogButton[] = [RELOAD_BUTTON],
): PageDialog {
  const dialog = openPageDialog(title, text, buttons);
  void dialog.choice.then((isConfirmed) => {
    if (isConfirmed) UrlUtils.refresh();
  });
  return dialog;
}
