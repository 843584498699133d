document.addEventListener('click', async ({ target }) => {
  const person = target.closest('button')?.value;
  if (!person) return;
  const body = new URLSearchParams({ id: JSON.parse(person).id });
  await fetch(`${location.pathname}/choose`, { method: 'POST', body });
  window.opener?.postMessage(JSON.parse(person), location.origin);
});
