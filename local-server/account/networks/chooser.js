document.addEventListener('click', async ({ target }) => {
  const person = target.closest('button')?.value;
  if (!person) return;
  const body = new URLSearchParams({ id: JSON.parse(person).id });
  const reply = await fetch(`${location.pathname}/choose`, { method: 'POST', body });
  const token = await reply.text();
  window.opener?.postMessage({ ...JSON.parse(person), token }, location.origin);
});
