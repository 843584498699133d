/*
 * Replaces the sign-in scripts of the social networks. It has the same functions, but the user
 * chooses a sample person in a window of the local server. The app loads it once for each network;
 * only the first copy runs, because it remembers who was chosen.
 */
(() => {
  if (window.AppleID) return;

  /**
   * Resolves with the chosen person, with undefined if the window was closed, or with null if the
   * browser has blocked it.
   */
  function choose(network) {
    return new Promise((resolve) => {
      const chooser = window.open(`/networks/${network}`, '_blank', 'popup,width=480,height=640');
      if (!chooser) return resolve(null);
      const end = (person) => {
        clearInterval(watch);
        removeEventListener('message', hear);
        chooser.close();
        resolve(person);
      };
      const hear = ({ source, data }) => source === chooser && end(data);
      const watch = setInterval(() => chooser.closed && end(), 200);
      addEventListener('message', hear);
    });
  }

  window.google = {
    accounts: {
      oauth2: {
        initTokenClient: ({ callback, error_callback }) => ({
          async requestAccessToken() {
            const person = await choose('google');
            if (person) callback({ access_token: person.token });
            else
              error_callback({ type: person === null ? 'popup_failed_to_open' : 'popup_closed' });
          },
        }),
      },
    },
  };

  let facebookPerson;
  window.FB = {
    init() {},
    async login(callback) {
      facebookPerson = await choose('facebook');
      callback({ authResponse: facebookPerson ? { accessToken: facebookPerson.token } : null });
    },
    api(_path, _options, callback) {
      const { id, email, firstName, lastName } = facebookPerson;
      callback({ id, email, first_name: firstName, last_name: lastName });
    },
  };

  let wish;
  window.AppleID = {
    auth: {
      init: (options) => (wish = options),
      async signIn() {
        const person = await choose('apple');
        if (!person) throw { error: 'popup_closed_by_user' };
        const claims = { sub: person.id, email: person.email, nonce: wish.nonce };
        const token = `sample.${btoa(JSON.stringify(claims))}.${person.token}`;
        return { authorization: { code: 'sample', id_token: token, state: wish.state } };
      },
    },
  };
})();
