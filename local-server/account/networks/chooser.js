document.addEventListener('click', ({ target }) => {
  const person = target.closest('button')?.value;
  if (person) window.opener?.postMessage(JSON.parse(person), location.origin);
});
