/*
 * Gives a person pages for what tests do by calling settle, and a list of the mails with their
 * codes. The forms name neither a method nor an address, so the browser asks for the same path
 * again with the fields in the query. One handler therefore both acts on an answer and draws the
 * form. All state lies in the objects that are handed in.
 */
import type { Answer, StandInServer } from '../stand_in_server.ts';
import type { BackendAccounts } from './accounts.ts';
import type { DeviceSignIns } from './device_sign_in.ts';
import type { SimklLinks } from './simkl.ts';

const MAILS = '/mail';
const DEVICE = '/device';
const SIMKL = '/simkl';

/**
 * These are the values of the buttons as well as the outcomes that settle takes; any other answer
 * finds nothing and settles nothing.
 */
const PIN_OUTCOMES = ['approved', 'refused', 'expired'] as const;

/** What people do outside of Orvy, for whoever tries it out: mails, letting a TV in, linking Simkl. */
export function servePeoplePages(
  server: StandInServer,
  accounts: BackendAccounts,
  deviceSignIns: DeviceSignIns,
  simklLinks: SimklLinks,
): void {
  server
    .serve(MAILS, () => {
      const mails = accounts.mails.map(
        ({ to, subject, code }) => `<li>${escaped(to)}: ${subject}, code <b>${code}</b></li>`,
      );
      // Without mails the joined text is empty and gives way to the words.
      return page('Mails', `<ul>${mails.join('') || 'None yet'}</ul>`);
    })
    .serve(DEVICE, ({ query }) => {
      // The codes are in capitals and matched exactly, so a typed " bcdf-2345 " has to be trimmed
      // and raised first. The complete address that a device gets fills this field through the
      // query.
      const code = query.get('code')?.trim().toUpperCase() ?? '';
      const email = query.get('email') ?? 'anna@mail.example';
      const answer = query.get('answer');
      // A refusal needs no account. For any other answer the email must belong to one, or nothing
      // is settled.
      const outcome = answer === 'refuse' ? 'denied' : accounts.find(email);
      // The chain stops before settle when there is no answer, so merely opening the page decides
      // nothing.
      const isSettled = answer && outcome && deviceSignIns.settle(code, outcome);
      const news = isSettled ? 'Done. Look at the TV.' : 'This did not work.';
      return page(
        'Sign in on a TV',
        `<form>
          <label>Code on the TV <input name="code" value="${escaped(code)}"></label>
          <label>Account <input name="email" value="${escaped(email)}"></label>
          <button name="answer" value="approve">Approve</button>
          <button name="answer" value="refuse">Refuse</button>
        </form>
        <p>${answer ? news : ''}</p>`,
      );
    })
    .serve(SIMKL, ({ query }) => {
      const code = query.get('code')?.trim() ?? '';
      const outcome = PIN_OUTCOMES.find((each) => each === query.get('answer'));
      // False when no link waits for this PIN, and undefined on a first visit, when the news is
      // not shown at all.
      const isSettled = outcome && simklLinks.settle(code, outcome);
      const news = isSettled ? 'Done. Look at Orvy.' : 'This did not work.';
      return page(
        'Simkl',
        `<form>
          <label>PIN in Orvy <input name="code" value="${escaped(code)}"></label>
          <button name="answer" value="approved">Approve</button>
          <button name="answer" value="refused">Refuse</button>
          <button name="answer" value="expired">Let it expire</button>
        </form>
        <p>${outcome ? news : ''}</p>`,
      );
    });
}

function page(title: string, content: string): Answer {
  const head = `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>`;
  const style =
    '<style>body{font:18px sans-serif;margin:2em}label{display:block;margin:1em 0}</style>';
  const headers = { 'content-type': 'text/html; charset=utf-8' };
  // Title and content go in as they are, so callers must escape whatever came from a query or an
  // address.
  return { headers, body: `${head}${style}<h1>${title}</h1>${content}` };
}

function escaped(text: string): string {
  // Writes the character's number, so a double quote becomes &#34; and cannot end the value it
  // stands in. A single quote is left alone, so attributes have to use double ones.
  return text.replaceAll(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
