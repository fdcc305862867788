/*
 * Lists the faults in place, adds new ones and clears them all at once. The form's fields arrive
 * as text; faultFrom and count turn them into a Fault or throw a Mistake, which the desk answers
 * with status 400. That happens before faults.put is called, so a refused form adds nothing.
 * Adding and clearing return no query, and a browser therefore lands on the plain page with the
 * new list.
 */
import { FAULT_KINDS, type Fault, type Faults } from '../http/faults.ts';
import { html } from './html.ts';
import { Mistake, type DeskPage, type Fields } from './page.ts';

const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'];

export const faultsPage = (faults: Faults): DeskPage => ({
  title: 'Faults',
  async show() {
    const waiting = faults.list();
    const body = html`<p>Spoils the answers that the app gets, to see how it copes.</p>
      ${waiting.length === 0 && html`<p class="empty">Everything answers as it should.</p>`}
      ${
        waiting.length > 0 &&
        html`<ul>
            ${waiting.map((fault) => html`<li>${describe(fault)}</li>`)}
          </ul>
          <form method="post"><button name="clear" value="all">Clear all</button></form>`
      }
      <h2>Add one</h2>
      <form method="post" class="fields">
        <label class="wide">
          Path, with * for any text
          <input name="path" required placeholder="/rest/v1/*" autocapitalize="off" />
        </label>
        <label>
          Method
          <select name="method">
            <option value="">any</option>
            ${METHODS.map((method) => html`<option>${method}</option>`)}
          </select>
        </label>
        <label>
          What happens: the server
          <select name="kind">
            ${Object.entries(FAULT_KINDS).map(([kind, text]) => html`<option value="${kind}">${text}</option>`)}
          </select>
        </label>
        <label>Late by, in milliseconds <input name="milliseconds" inputmode="numeric" value="3000" /></label>
        <label>
          How many times
          <input name="times" inputmode="numeric" placeholder="until cleared" />
        </label>
        <button>Add</button>
      </form>`;
    return { data: waiting, body };
  },
  async change(fields) {
    // The clear button stands in a form of its own, so its request brings none of the fields that
    // describe a fault.
    if (fields.clear) faults.clear();
    else faults.put(faultFrom(fields));
  },
});

function faultFrom({ kind = '', path = '', method, times, milliseconds }: Fields): Fault {
  // Asks for own keys only, so a name that objects inherit, such as toString, is refused too. The
  // cast below relies on this check.
  if (!Object.hasOwn(FAULT_KINDS, kind)) throw new Mistake(`There is no fault called "${kind}".`);
  // A star may also come first, since it stands for any text.
  if (!/^[/*]/.test(path)) throw new Mistake('The path must begin with a slash.');
  return {
    kind: kind as Fault['kind'],
    path,
    method: method || undefined,
    times: count(times),
    milliseconds: count(milliseconds),
  };
}

/**
 * An empty field gives undefined, which for times means that the fault stays until it is cleared.
 * Otherwise the range is 1 to 9999999: "3000" gives 3000, while "0", "007" and "1.5" are refused.
 */
function count(text?: string): number | undefined {
  if (!text) return undefined;
  if (!/^[1-9]\d{0,6}$/.test(text)) throw new Mistake(`"${text}" is no whole number above zero.`);
  return Number(text);
}

/**
 * The form sends its preset delay with every kind, so the milliseconds are written for a delay
 * only. A delay of 3000 for GET with times 2 ends in "by 3000 ms, 2 more times"; without times
 * that last part is left out.
 */
const describe = ({ kind, path, method, times, milliseconds }: Fault) =>
  html`<code>${method ?? 'any method'} ${path}</code> ${FAULT_KINDS[kind]}${
      kind === 'delay' && ` by ${milliseconds} ms`
    }${times && `, ${times} more time${times > 1 ? 's' : ''}`}`;
