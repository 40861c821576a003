// Small windows of the page around the game, as a publishing platform shows them over it.

import { ensureFonts } from '../../engine/text/fonts';
import { UrlUtils } from '../../framework/utils/urlUtils';

export interface HostButton {
  text: string;
  /** Pressing ends the window with this value. */
  value: boolean;
  main?: boolean;
  /** It costs money. */
  pay?: boolean;
}

export interface HostPanel {
  /** The value of the button that was pressed. */
  readonly choice: Promise<boolean>;
  setText(text: string): void;
  setButtons(answers: HostButton[]): void;
  /** `choice` never comes then. */
  close(): void;
}

const FONT_WEIGHT = 500;
/** In the game's font, which loads letters only when they are asked for. */
function write(element: HTMLElement, text: string, font = 'display'): void {
  ensureFonts(font, FONT_WEIGHT, text);
  element.textContent = text;
}

export function openHostPanel(title: string, text: string, answers: HostButton[]): HostPanel {
  const cover = document.createElement('div');
  cover.className = 'host-cover';
  const panel = document.createElement('section');
  panel.className = 'host-panel';
  const heading = document.createElement('h2');
  write(heading, title);
  const body = document.createElement('p');
  write(body, text, 'body');
  const bar = document.createElement('div');
  panel.append(heading, body, bar);
  cover.append(panel);
  let finish: (value: boolean) => void;
  const answer = new Promise<boolean>((resolve) => (finish = resolve));
  const setAnswers = (list: HostButton[]): void =>
    bar.replaceChildren(
      ...list.map((each) => {
        const button = document.createElement('button');
        write(button, each.text);
        button.value = each.value ? 'yes' : 'no';
        button.className = each.pay ? 'main pay' : each.main ? 'main' : '';
        button.onclick = () => {
          cover.remove();
          finish(each.value);
        };
        return button;
      }),
    );
  setAnswers(answers);
  document.body.append(cover);
  return {
    choice: answer,
    setButtons: setAnswers,
    setText: (next) => write(body, next, 'body'),
    close: () => cover.remove(),
  };
}

/** "Back" presses the "no" of the topmost window, if it has one. False when no window is open. */
export function dismissHostPanel(): boolean {
  const panel = [...document.querySelectorAll('.host-cover')].at(-1);
  panel?.querySelector<HTMLElement>('button[value=no]')?.click();
  return panel !== undefined;
}

export const RELOAD = { text: '重新加载', value: true, main: true };

/** Loads the page anew when the answer is true. */
export function showReloadPanel(title: string, text: string, answers: HostButton[] = [RELOAD]): HostPanel {
  const panel = openHostPanel(title, text, answers);
  void panel.choice.then((again) => {
    if (again) UrlUtils.refresh();
  });
  return panel;
}
