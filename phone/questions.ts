/** Dialogs of the phone's system, one at a time. Each resolves with the name of the choice. */
export type Ask = <Choice extends string>(
  text: string,
  choices: Partial<Record<Choice, string>>,
) => Promise<Choice>;

export function createQuestions(place: HTMLElement): Ask {
  const question = document.createElement('dialog');
  // Focuses the dialog itself, so that no answer looks selected.
  question.autofocus = true;
  question.addEventListener('cancel', (event) => event.preventDefault());
  place.append(question);
  let waiting: Promise<unknown> = Promise.resolve();

  return <Choice extends string>(text: string, choices: Partial<Record<Choice, string>>) => {
    const answer = waiting.then(
      () =>
        new Promise<Choice>((resolve) => {
          const words = document.createElement('p');
          words.textContent = text;
          const buttons = Object.entries<string>(choices as Record<Choice, string>).map(([choice, label]) => {
            const button = document.createElement('button');
            button.textContent = label;
            button.addEventListener('click', () => {
              question.close();
              resolve(choice as Choice);
            });
            return button;
          });
          question.replaceChildren(words, ...buttons);
          question.show();
        }),
    );
    waiting = answer;
    return answer;
  };
}
