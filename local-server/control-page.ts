import type { Mail } from './core/mail.ts';
import type { Account } from './samples/accounts.ts';

const escape = (text: string) =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

const buttons = (account: Account) =>
  [
    ['open', 'Sign in here'],
    ['drop', 'Lose the session'],
    ['socket', 'Cut the live connection'],
    ['closer', 'Have the app connect anew'],
  ]
    .map(
      ([order, label]) =>
        `<button data-user="${escape(account.user.userName)}" data-do="${order}">${label}</button>`,
    )
    .join(' ');

/** Shows an e-mail as a table row. The names of its fields depend on the kind of e-mail. */
function mailRow({ fields }: Mail): string {
  const link = fields['link'] ?? fields['reference'] ?? '';
  const way = /^https?:/.test(link) ? `<a href="${escape(link)}">Open its link</a>` : '';
  const receiver = fields['recipient'] ?? fields['receiver'] ?? '';
  return `<tr><td>${escape(receiver)}<td>${escape(fields['subject'] ?? '')}<td>${way}`;
}

/** Returns the page of the control desk: sample accounts, latest e-mails and switches. */
export function controlPage(accounts: Account[], mails: Mail[]): string {
  const rows = accounts.map(
    ({ user }) =>
      `<tr><td>${escape(user.userName)}<td>${escape(user.fullName)}<td>${user.userAccountId}<td>`,
  );
  return `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Kestrova: control desk</title>
<link rel="stylesheet" href="/local/desk.css">
<h1>Control desk</h1>
<p><a href="/">Open the app</a> · every sample account has the password <b>practice</b></p>
<table><tr><th>User name<th>Name<th>Id<th>Session</tr>
${rows.map((row, index) => row + buttons(accounts[index])).join('\n')}
</table>
<h2>What people have done</h2>
<p>The app guides and asks by this. Reload it afterwards.</p>
<form data-order="deed"><input name="user" aria-label="User name" placeholder="User name"> <input name="name" aria-label="Action" placeholder="Action, such as usedClipboard"> <input name="count" type="number" min="0" value="1" aria-label="How often" title="How often; 0 for never"> times, <input name="daysAgo" type="number" min="0" step="any" value="0" aria-label="Days ago"> days ago <button>Note</button></form>
<form data-order="viewed"><input name="user" aria-label="User name" placeholder="User name"> opened the plan <input name="plan" type="number" value="100100" aria-label="Plan"> <input name="daysAgo" type="number" min="0" step="any" value="1" aria-label="Days ago"> days ago <button>Note</button></form>
<h2>Trouble</h2>
<form data-order="next">The next <input name="action" required aria-label="Request" placeholder="Request, such as drills/Planner/Save.do"> waits <input name="delayMs" type="number" min="0" value="0" aria-label="Delay in ms"> ms and fails with <input name="status" type="number" min="400" max="599" value="500" aria-label="Status" title="Leave it empty to let it succeed"> <label><input name="isDone" type="checkbox"> after its work, or says nothing without a status</label> <button>Order</button></form>
<h2>Mails</h2>
<table><tr><th>To<th>Subject<th></tr>
${mails.slice(-10).reverse().map(mailRow).join('\n')}
</table>
<h2>Records</h2>
<p><button data-reset>Restore the samples</button>
<a href="/local/requests">Requests</a> <a href="/local/outbox">All mails</a> <a href="/local/calls">Live calls</a></p>
<p id="answer" role="status"></p>
<script src="/local/desk.js"></script>
</html>`;
}

export const deskFiles: Record<string, { type: string; body: string }> = {
  'local/desk.css': {
    type: 'text/css',
    body: `body{font:16px/1.4 Lato,system-ui,sans-serif;color:#323232;background:#f4f4f4;max-width:1000px;margin:24px auto;padding:0 16px}
table{border-collapse:collapse;background:#fff;width:100%}td,th{padding:8px;border-bottom:1px solid #e5e5e5;text-align:left}
button{font:inherit;font-size:14px;padding:4px 12px;border:1px solid #216e9b;border-radius:999px;background:#fff;color:#216e9b;cursor:pointer}input{font:inherit;padding:4px 8px;max-width:220px}input[type=number]{width:80px}a{color:#216e9b}`,
  },
  'local/desk.js': {
    type: 'text/javascript',
    body: `const say = (text) => { document.getElementById('answer').textContent = text; };
const post = (path, order) => fetch('/local/' + path, { method: 'POST', body: JSON.stringify(order) }).then((reply) => reply.text()).then(say);
document.addEventListener('click', ({ target }) => {
  const { user, do: order } = target.dataset;
  if (user) post('session', { user, do: order });
  if ('reset' in target.dataset && confirm('This deletes all accounts, plans, drawings and uploads. Restore the samples?')) post('reset', {});
});
document.addEventListener('submit', (event) => {
  event.preventDefault();
  const fields = [...new FormData(event.target)].map(([name, value]) => [name, /^[\\d.]+$/.test(value) ? Number(value) : value]);
  post(event.target.dataset.order, Object.fromEntries(fields));
});`,
  },
};
